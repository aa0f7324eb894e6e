#pragma once
// The base of every screen, and the way from one to the next.
//
//   class Gallery : public SceneWith<ListParams> {    // or MyScene, for a screen without parameters
//     struct Visit { ... };                           // what lives for one visit
//     PerVisit<Visit> visit_{*this};
//
//     void onCreate() override {
//       visit_.emplace(view(), info.pageNo);
//       Loading::destroy(guard([this] { visit_->greet(); }));
//     }
//     void leave() { Loading::start([] { gotoScene(SceneInfo::home()); }); }
//   };

#include <functional>
#include <vector>

#include "app/screens/scene_info.hpp"
#include "engine/core/calls.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/context.hpp"

namespace app {

/// One object serves every visit of a screen. Right after `onHide` its context (timers, tweens, signals and guarded
/// callbacks) ends, and everything in its view loses its listeners.
class MyScene : public engine::Scene, public lib::Context {
 protected:
  /// Builds the screen into `view()`. If it throws, the visit ends and the child lands on the home screen.
  virtual void onCreate() = 0;
  /// Called when the screen is fully shown, after any transition.
  virtual void onShow() {}
  /// Called when the screen begins to leave. The next screen has been built by then.
  virtual void onHide() {}
  /// Called before the `PerVisit` values and the view go, also after an `onCreate` that threw half way.
  virtual void onDestroy() {}

 private:
  template <class>
  friend class PerVisit;
  template <class>
  friend class SceneWith;
  virtual void receive(const std::any& /*parameters*/) {}
  void create(const std::any& parameters) final;
  void didShow() final { onShow(); }
  void willHide() final;
  void destroy() final;

  std::vector<std::shared_ptr<void>*> perVisit_;
};

/// A screen with parameters. `info` holds those of the current visit, or the defaults if it was entered without any.
template <class Params>
class SceneWith : public MyScene {
 public:
  Params info;

 private:
  void receive(const std::any& parameters) final {
    info = parameters.has_value() ? std::any_cast<Params>(parameters) : Params{};
  }
};

/// A member of a scene whose value lives for one visit: `onCreate` makes it, and the scene destroys it after
/// `onDestroy`, while the view still stands. Using it outside a visit throws.
template <class T>
class PerVisit {
 public:
  explicit PerVisit(MyScene& scene) { scene.perVisit_.push_back(&value_); }
  PerVisit(const PerVisit&) = delete;

  template <class... Args>
  T& emplace(Args&&... arguments) {
    value_.reset();
    value_ = std::make_shared<T>(std::forward<Args>(arguments)...);
    return **this;
  }
  void reset() { value_.reset(); }

  explicit operator bool() const { return value_ != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!value_) throw engine::Error("The scene is not being visited");
    return *static_cast<T*>(value_.get());
  }

 private:
  std::shared_ptr<void> value_;
};

/// How the next screen appears. Times are in ms; the default is a change at once.
struct SceneTransition {
  engine::SceneEffect effect = engine::SceneEffect::none;
  double time = 0;

  static SceneTransition forward(double time = 300) { return {engine::SceneEffect::fade, time}; }
  static SceneTransition back(double time = 300) { return forward(time); }
  static SceneTransition fromLeft(double time = 300) { return {engine::SceneEffect::fromLeft, time}; }
  static SceneTransition fromRight(double time = 300) { return {engine::SceneEffect::fromRight, time}; }
  static SceneTransition slideLeft(double time = 400) { return {engine::SceneEffect::slideLeft, time}; }
  static SceneTransition slideRight(double time = 400) { return {engine::SceneEffect::slideRight, time}; }
};

/// Changes to another screen. If that one throws while it is built, the error is reported and the home screen is
/// entered instead.
void gotoScene(const SceneInfo&, SceneTransition = {});

/// Sent to `run().events` when not even the home screen could be built. Whatever covers the screen and waits for a new
/// scene to take it away must then go by itself.
struct SceneChangeFailed {};

/// What the screens remember from one visit to the next, for as long as the app runs.
struct SceneVariables {
  enum class BackScene { home, select, gallery };
  BackScene gameBackScene = BackScene::home;
  /// The pages on which the course list and the gallery open.
  int selectPageNo = 1, galleryPageNo = 1;
  /// The page at which the book of characters lies open: -1 is the closed book, see `Book`.
  int bookPageNo = -1;
};
SceneVariables& sceneVariables();

/// Makes the current screen the one that editor and games return to. The online gallery counts as the home screen.
void setGameBackScene();
/// Does the same with another screen, such as `run().scenes->previous()`. Null stands for the home screen.
void setGameBackScene(const engine::Scene*);
/// Returns that screen, at the given page if it has pages; the home screen if none was set.
SceneInfo getGameBackScene(PageNo = {});
bool isPrevGallery();
bool isPrevSelect();

}  // namespace app
