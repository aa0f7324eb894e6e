#include "app/ui/overlays.hpp"

#include "engine/run.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/app.hpp"

namespace app {

Overlays::Overlays() : globalContainer(std::make_shared<engine::Group>()) {
  auto& run = engine::run();
  globalContainer->name = "globalContainer";
  run.stage->insertBelow(*run.scenes->stage, globalContainer);
  globalContainer->insert(run.scenes->stage);
}

Overlays& overlays() { return lib::app().shared<Overlays>(); }

}  // namespace app
