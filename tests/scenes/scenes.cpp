#include "scenes.hpp"

#include "engine.hpp"
#include "engine/scene/scenes.hpp"
#include "stage.hpp"
#include "workbench.hpp"

namespace scenes {

void add(engine::Scenes& scenes) {
  scenes.add("engine", [] { return std::make_unique<EngineScene>(); });
  scenes.add("stage", [] { return std::make_unique<StageScene>(); });
  scenes.add("workbench", [] { return std::make_unique<WorkbenchScene>(); });
}

}  // namespace scenes
