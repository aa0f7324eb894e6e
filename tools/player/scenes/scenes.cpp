#include "scenes.hpp"

#include "app/model/course.hpp"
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

app::SceneInfo named(const std::string& name) {
  using app::SceneData, app::SceneInfo;
  if (name == "editor") return SceneInfo::draw();
  if (!name.starts_with("editor:")) return {name};
  const std::string what = name.substr(name.find(':') + 1);
  return SceneInfo::draw(
      {}, what.starts_with("data/") ? SceneData::reedit({what + "/"}) : SceneData::course(app::Course{what}.source()));
}

}  // namespace scenes
