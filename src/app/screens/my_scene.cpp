#include "app/screens/my_scene.hpp"

#include "engine/run.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"

namespace app {

void MyScene::create(const std::any& parameters) {
  lib::app().log.debug("APP:on every scene create.");
  receive(parameters);
  onCreate();
}

void MyScene::willHide() {
  engine::protect([this] { onHide(); });
  lib::removeAllEvent(view());
  end();
}

void MyScene::destroy() {
  engine::run().touches->takeAway();
  end();
  engine::protect([this] { onDestroy(); });
  for (auto value = perVisit_.rbegin(); value != perVisit_.rend(); ++value) (*value)->reset();
  lib::app().log.debug("APP:on every scene destroy");
  end();  // nothing that the cleaning up has started may reach into the next visit
}

namespace {

using BackScene = SceneVariables::BackScene;

bool enterScene(const SceneInfo& scene, SceneTransition transition) {
  return engine::protect(
      [&] { engine::run().scenes->go(scene.name, scene.params, transition.effect, transition.time); });
}

}  // namespace

void gotoScene(const SceneInfo& scene, SceneTransition transition) {
  if (enterScene(scene, transition)) return;
  const SceneInfo home = SceneInfo::home();
  if (scene.name != home.name && enterScene(home, {})) return;
  engine::run().events.dispatch(SceneChangeFailed{});
}

SceneVariables& sceneVariables() { return lib::app().shared<SceneVariables>(); }

void setGameBackScene() { setGameBackScene(engine::run().scenes->current()); }

void setGameBackScene(const engine::Scene* scene) {
  const std::string name = scene ? scene->name() : "";
  sceneVariables().gameBackScene = name == SceneInfo::gallery().name  ? BackScene::gallery
                                   : name == SceneInfo::select().name ? BackScene::select
                                                                      : BackScene::home;
}

SceneInfo getGameBackScene(PageNo pageNo) {
  return isPrevGallery() ? SceneInfo::gallery(pageNo) : isPrevSelect() ? SceneInfo::select(pageNo) : SceneInfo::home();
}

bool isPrevGallery() { return sceneVariables().gameBackScene == BackScene::gallery; }
bool isPrevSelect() { return sceneVariables().gameBackScene == BackScene::select; }

}  // namespace app
