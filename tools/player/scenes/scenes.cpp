#include "scenes.hpp"

#include <algorithm>

#include "../options.hpp"
#include "../sample_work.hpp"
#include "app/screens/play/show_page.hpp"
#include "app/works/course.hpp"
#include "config/games.hpp"
#include "effects.hpp"
#include "engine.hpp"
#include "engine/scene/scenes.hpp"
#include "example.hpp"
#include "levels.hpp"
#include "painting.hpp"
#include "parade.hpp"
#include "road.hpp"
#include "stage.hpp"
#include "toolkit.hpp"
#include "toolkit_pages.hpp"

namespace scenes {

void add(engine::Scenes& scenes) {
  scenes.add("car_parade", [] { return std::make_unique<ParadeScene>(); });
  scenes.add("engine", [] { return std::make_unique<EngineScene>(); });
  scenes.add("example", [] { return std::make_unique<ExampleScene>(); });
  scenes.add("engine_effects", [] { return std::make_unique<EffectsScene>(); });
  scenes.add("levels", [] { return std::make_unique<LevelsScene>(); });
  scenes.add("play_page", [] { return std::make_unique<app::ShowPage>(); });
  scenes.add("road", [] { return std::make_unique<RoadScene>(); });
  scenes.add("stage", [] { return std::make_unique<StageScene>(); });
  scenes.add("toolkit", [] { return std::make_unique<ToolkitScene>(); });
  scenes.add("toolkit_pages", [] { return std::make_unique<ToolkitPagesScene>(); });
  scenes.add("toolkit_painting", [] { return std::make_unique<PaintingScene>(); });
  scenes.add("toolkit_shapes", [] { return std::make_unique<ShapesScene>(); });
  scenes.add("toolkit_night", [] { return std::make_unique<ToolkitNightScene>(); });
}

app::SceneInfo named(const std::string& name) {
  using app::SceneData, app::SceneInfo;
  const size_t colon = name.find(':');
  const std::string scene = name.substr(0, colon), what = colon == name.npos ? "" : name.substr(colon + 1);
  const bool isWork = what.starts_with("data/");
  if (std::ranges::count(config::gameTable(), scene, &app::GameInfo::name) > 0)
    return SceneInfo::game(
        {}, isWork ? app::CharacterSource{what + "/"} : player::sampleWork(what.empty() ? "5" : what), scene);
  if (scene == "result")
    return SceneInfo::draw_complete({}, player::sampleWork("5"),
                                    what.empty() ? std::optional<double>() : player::readNumber(what));
  if (scene == "play_page")
    return {scene, isWork ? app::CharacterSource{what + "/"} : player::sampleWork(what.empty() ? "5" : what)};
  if (scene == "levels" || scene == "road" || scene == "stage") return {scene, what};
  if (scene == "car") {
    app::CarParams params;
    const size_t second = what.find(':');
    if (!what.empty()) params.levelID = int(player::readNumber(what.substr(0, second)));
    if (second != what.npos) params.car = int(player::readNumber(what.substr(second + 1)));
    return SceneInfo::car(params);
  }
  if (scene != "editor") return {name};
  if (what.empty()) return SceneInfo::draw();
  return SceneInfo::draw({}, isWork ? SceneData::reedit({what + "/"}) : SceneData::course(app::Course{what}.source()));
}

}  // namespace scenes
