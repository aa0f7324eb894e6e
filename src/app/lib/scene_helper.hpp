#pragma once
// The base of every screen, and the way from one to the next.
//
//   class Gallery : public MyScene {
//     void onCreate() override {
//       ...                                    // build into view()
//       Loading::destroy(whileShown([this] { greet(); }));
//     }
//     void leave() { Loading::start([] { gotoScene(SceneInfo::home()); }); }
//   };

#include <functional>

#include "app/model/scene_info.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/context.hpp"
#include "lib/game/signals.hpp"

namespace app {

/// One object serves every visit. Its signals, timers and tweens end as it begins to hide.
class MyScene : public engine::Scene, public lib::Context {
 public:
  SceneParams info;
  lib::Signals signals;

 protected:
  virtual void onCreate() = 0;
  /// It has come in, effect and all.
  virtual void onShow() {}
  /// It begins to go; the next scene is built already.
  virtual void onHide() {}
  /// Also after an `onCreate` that failed half way.
  virtual void onDestroy() {}

  /// For a call that someone else keeps, like the curtain: it does nothing once this visit is over.
  std::function<void()> whileShown(std::function<void()>) const;

 private:
  void create(const std::any& parameters) final;
  void didShow() final { onShow(); }
  void willHide() final;
  void destroy() final;
  void endVisit();

  std::shared_ptr<void> visit_;
};

struct SceneTransition {
  engine::SceneEffect effect = engine::SceneEffect::none;
  double time = 0;

  static SceneTransition forward(double time = 300) { return {engine::SceneEffect::fade, time}; }
  static SceneTransition back(double time = 300) { return forward(time); }
};

/// A scene that can't be built is reported, and the child comes home instead of sitting before a closed curtain.
void gotoScene(const SceneInfo&, SceneTransition = {});

/// The current screen is the one that editor and games return to.
void setGameBackScene();
SceneInfo getGameBackScene(SceneInfo::Page = {});
bool isPrevGallery();
bool isPrevSelect();

}  // namespace app
