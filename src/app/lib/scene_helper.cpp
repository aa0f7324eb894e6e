#include "app/lib/scene_helper.hpp"

#include "app/ui/status/loading.hpp"
#include "app/ui/status/logo.hpp"
#include "engine/run.hpp"
#include "engine/touch/touch.hpp"

namespace app {

void MyScene::create(const std::any& parameters) {
  const auto* given = std::any_cast<SceneParams>(&parameters);
  info = given ? *given : SceneParams{};
  visit_ = std::make_shared<char>();
  onCreate();
}

void MyScene::willHide() {
  engine::protect([this] { onHide(); });
  endVisit();
}

void MyScene::destroy() {
  engine::run().touches->takeAway();
  endVisit();
  onDestroy();
}

void MyScene::endVisit() {
  visit_.reset();
  signals.clearAll();
  timerMgr.cancelAll();
  transMgr.cancelAll();
}

std::function<void()> MyScene::whileShown(std::function<void()> call) const {
  return [visit = std::weak_ptr(visit_), call = std::move(call)] {
    if (!visit.expired()) call();
  };
}

namespace {

bool enterScene(const SceneInfo& scene, SceneTransition transition) {
  return engine::protect(
      [&] { engine::run().scenes->go(scene.name, scene.params, transition.effect, transition.time); });
}

std::string gameBackScene() {
  const auto* name = std::any_cast<std::string>(&engine::run().scenes->variables["gameBackScene"]);
  return name ? *name : "home";
}

}  // namespace

void gotoScene(const SceneInfo& scene, SceneTransition transition) {
  if (enterScene(scene, transition)) return;
  const SceneInfo home = SceneInfo::home();
  if (scene.name != home.name && enterScene(home, {})) return;
  Logo::destroy();
  Loading::destroy();
}

void setGameBackScene() {
  auto& scenes = *engine::run().scenes;
  const auto is = [&](const char* word) { return scenes.current()->name().find(word) != std::string::npos; };
  scenes.variables["gameBackScene"] = std::string(is("gallery") ? "gallery" : is("select") ? "select" : "home");
}

SceneInfo getGameBackScene(SceneInfo::Page pageNo) {
  return isPrevGallery() ? SceneInfo::gallery(pageNo) : isPrevSelect() ? SceneInfo::select(pageNo) : SceneInfo::home();
}

bool isPrevGallery() { return gameBackScene() == "gallery"; }
bool isPrevSelect() { return gameBackScene() == "select"; }

}  // namespace app
