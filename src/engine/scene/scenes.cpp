#include "engine/scene/scenes.hpp"

#include "engine/core/calls.hpp"
#include "engine/display/shapes.hpp"
#include "engine/run.hpp"
#include "engine/touch/touch.hpp"

namespace engine {
namespace {

/// Adds an invisible rectangle that swallows all touches on the screen.
std::shared_ptr<DisplayObject> addSceneCover(Group& stage) {
  const Size size = run().screen.visible;
  const auto cover = stage.add<Rectangle>(Screen::contentWidth / 2, Screen::contentHeight / 2, size.width, size.height);
  cover->setVisible(false);
  cover->setHitTestable(true);
  cover->listen<TouchEvent>([](TouchEvent&) { return true; });
  return cover;
}

/// Returns how far an effect moves the scenes to the right, in units.
double slideOf(SceneEffect effect) {
  const double width = run().screen.visible.width;
  if (effect == SceneEffect::fromLeft || effect == SceneEffect::slideRight) return width;
  return effect == SceneEffect::fade ? 0 : -width;
}

/// Returns the tween that brings a new scene's view in.
TweenOptions comingIn(SceneEffect effect, double time, std::function<void(DisplayObject&)> onComplete) {
  TweenOptions tween{.time = time, .onComplete = std::move(onComplete)};
  if (effect == SceneEffect::fade)
    tween.alpha = 0;
  else
    tween.x = -slideOf(effect);
  return tween;
}

}  // namespace

void Scenes::add(const std::string& name, Maker maker) { makers_[name] = std::move(maker); }

Scene& Scenes::scene(const std::string& name) {
  auto& scene = scenes_[name];
  if (!scene) {
    scene = makers_.at(name)();
    scene->name_ = name;
  }
  return *scene;
}

void Scenes::go(const std::string& name, std::any parameters, SceneEffect effect, double time) {
  if (!has(name)) throw Error("No scene is named \"" + name + "\"");
  next_ = {name, std::move(parameters), effect, time};
  runChanges();
}

void Scenes::end() {
  if (effect_) arrive();
  if (!current_) return;
  protect([&] { current_->willHide(); });
  protect([&] { current_->didHide(); });
  leave(*current_);
  current_ = nullptr;
}

void Scenes::runChanges() {
  if (working_) return;
  working_ = true;
  try {
    while (next_) {
      const Change change = std::move(*next_);
      next_.reset();
      if (effect_) arrive();
      enter(change);
    }
  } catch (...) {
    next_.reset();
    working_ = false;
    throw;
  }
  working_ = false;
}

void Scenes::enter(const Change& change) {
  Scene& scene = this->scene(change.name);
  if (&scene == current_) end();
  Scene* const before = previous_;
  leaving_ = current_;
  if (current_) previous_ = current_;
  current_ = &scene;
  scene.view_ = stage->add<Group>();
  try {
    scene.create(change.parameters);
  } catch (...) {
    leave(scene);
    current_ = leaving_;
    previous_ = before;
    leaving_ = nullptr;
    throw;
  }
  if (leaving_) protect([&] { leaving_->willHide(); });
  protect([&] { scene.willShow(); });
  if (change.effect == SceneEffect::none || change.time <= 0) return arrive();
  run().touches->takeAway();
  cover_ = addSceneCover(*stage);
  const auto onComplete = [this](DisplayObject&) {
    working_ = true;  // a change that the scenes' hooks ask for waits until all of them have run
    arrive();
    working_ = false;
    runChanges();
  };
  effect_ = run().tweens->from(*scene.view_, comingIn(change.effect, change.time, onComplete));
  const double way = slideOf(change.effect);
  if (leaving_ && (change.effect == SceneEffect::slideLeft || change.effect == SceneEffect::slideRight))
    run().tweens->to(*leaving_->view_, {.time = change.time, .x = way});
}

void Scenes::arrive() {
  if (effect_) effect_->cancel();
  effect_ = nullptr;
  if (cover_) std::exchange(cover_, nullptr)->remove();
  current_->view_->setAlpha(1);
  current_->view_->setX(0);
  Scene* const left = std::exchange(leaving_, nullptr);
  if (left) protect([&] { left->didHide(); });
  protect([&] { current_->didShow(); });
  if (left) leave(*left);
}

void Scenes::leave(Scene& scene) {
  protect([&] { scene.destroy(); });
  if (scene.view_) scene.view_->remove();
  scene.view_ = nullptr;
}

}  // namespace engine
