#include "config/scenes.hpp"

#include "app/games/car/scene_car.hpp"
#include "app/screens/courses/scene_select.hpp"
#include "app/screens/editor/scene_draw.hpp"
#include "app/screens/gallery/scene_gallery.hpp"
#include "app/screens/game/scene_game.hpp"
#include "app/screens/home/scene_home.hpp"
#include "app/screens/levels/scene_level_select.hpp"
#include "app/screens/online/scene_webview.hpp"
#include "app/screens/result/scene_draw_complete.hpp"
#include "config/games.hpp"

namespace config {
namespace {

template <class Scene>
std::unique_ptr<engine::Scene> makeScene() {
  return std::make_unique<Scene>();
}

}  // namespace

void addScenes(engine::Scenes& scenes) {
  using app::SceneInfo;
  scenes.add(SceneInfo::home().name, makeScene<app::SceneHome>);
  scenes.add(SceneInfo::game().name, [] { return std::make_unique<app::SceneGame>(gameTable()); });
  scenes.add(SceneInfo::select().name, makeScene<app::SceneSelect>);
  scenes.add(SceneInfo::gallery().name, makeScene<app::SceneGallery>);
  scenes.add(SceneInfo::draw().name, makeScene<app::SceneDraw>);
  scenes.add(SceneInfo::draw_complete().name, makeScene<app::SceneDrawComplete>);
  scenes.add(SceneInfo::webview().name, makeScene<app::SceneWebview>);
  scenes.add(SceneInfo::car().name, makeScene<app::SceneCar>);
  scenes.add(SceneInfo::level_select().name, makeScene<app::SceneLevelSelect>);
}

}  // namespace config
