/*
 * Drives a screen through one visit and moves the app between screens. Parameters are received
 * before onCreate runs, and what the visit started is ended after onHide and again around
 * onDestroy. The scene to return to is kept by name in the engine's scene variables, where the
 * questions about the previous scene read it.
 */
#include "app/lib/scene_helper.hpp"

#include "engine/run.hpp"
#include "engine/touch/touch.hpp"

namespace app {

void MyScene::create(const std::any& parameters) {
  receive(parameters);
  onCreate();
}

void MyScene::willHide() {
  engine::protect([this] { onHide(); });
  end();
}

void MyScene::destroy() {
  engine::run().touches->takeAway();
  // Ends what has started since willHide, before onDestroy takes the screen apart.
  end();
  engine::protect([this] { onDestroy(); });
  for (auto value = perVisit_.rbegin(); value != perVisit_.rend(); ++value) (*value)->reset();
  end();  // nothing that the cleaning up has started may reach into the next visit
}

namespace {

bool enterScene(const SceneInfo& scene, SceneTransition transition) {
  return engine::protect(
      [&] { engine::run().scenes->go(scene.name, scene.params, transition.effect, transition.time); });
}

std::string gameBackScene() {
  // The pointer form of any_cast gives null for an unset variable or another type, so both mean
  // home.
  const auto* name = std::any_cast<std::string>(&engine::run().scenes->variables["gameBackScene"]);
  return name ? *name : "home";
}

}  // namespace

void gotoScene(const SceneInfo& scene, SceneTransition transition) {
  if (enterScene(scene, transition)) return;
  const SceneInfo home = SceneInfo::home();
  // Without the name check a home that failed would be tried twice.
  if (scene.name != home.name && enterScene(home, {})) return;
  engine::run().events.dispatch(SceneChangeFailed{});
}

void setGameBackScene() {
  auto& scenes = *engine::run().scenes;
  const auto is = [&](const char* word) { return scenes.current()->name().find(word) != std::string::npos; };
  scenes.variables["gameBackScene"] = std::string(is("gallery") ? "gallery" : is("select") ? "select" : "home");
}

SceneInfo getGameBackScene(PageNo pageNo) {
  return isPrevGallery() ? SceneInfo::gallery(pageNo) : isPrevSelect() ? SceneInfo::select(pageNo) : SceneInfo::home();
}

bool isPrevGallery() { return gameBackScene() == "gallery"; }
bool isPrevSelect() { return gameBackScene() == "select"; }

}  // namespace app
