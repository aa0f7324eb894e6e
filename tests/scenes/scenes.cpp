#include "scenes.hpp"

#include "engine.hpp"
#include "engine/scene/scenes.hpp"
#include "stage.hpp"

namespace scenes {

void add(engine::Scenes& scenes) {
  scenes.add("engine", [] { return std::make_unique<EngineScene>(); });
  scenes.add("stage", [] { return std::make_unique<StageScene>(); });
}

}  // namespace scenes
