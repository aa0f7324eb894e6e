#include "scenes.hpp"

#include "engine.hpp"
#include "engine/scene/scenes.hpp"
#include "stage.hpp"
#include "toolkit.hpp"
#include "workbench.hpp"

namespace scenes {

void add(engine::Scenes& scenes) {
  scenes.add("engine", [] { return std::make_unique<EngineScene>(); });
  scenes.add("stage", [] { return std::make_unique<StageScene>(); });
  scenes.add("workbench", [] { return std::make_unique<WorkbenchScene>(); });
  scenes.add("toolkit", [] { return std::make_unique<ToolkitScene>(); });
  scenes.add("toolkit_night", [] { return std::make_unique<ToolkitNightScene>(); });
}

}  // namespace scenes
