#include "app/screens/overlays.hpp"

#include "engine/run.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/app.hpp"

namespace app {
namespace {

struct NoSnowCount {
  int living = 0;
};

void countNoSnow(int change) {
  int& living = lib::app().shared<NoSnowCount>().living;
  living += change;
  if (const auto& snow = overlays().noise) snow->setVisible(living == 0);
}

}  // namespace

Overlays::Overlays() : globalContainer(std::make_shared<engine::Group>()) {
  auto& run = engine::run();
  globalContainer->name = "globalContainer";
  run.stage->insertBelow(*run.scenes->stage, globalContainer);
  globalContainer->insert(run.scenes->stage);
}

Overlays& overlays() { return lib::app().shared<Overlays>(); }

NoSnow::NoSnow() { countNoSnow(1); }

NoSnow::~NoSnow() { countNoSnow(-1); }

}  // namespace app
