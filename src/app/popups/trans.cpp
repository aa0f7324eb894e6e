#include "app/popups/trans.hpp"

#include "lib/touch/touch_manager.hpp"

namespace app {

using engine::Easing;

Trans::Trans(lib::Context& owner)
    : tweenTo_(owner.guard(
          [&owner](DisplayObject& object, engine::TweenOptions to) { owner.transMgr.to(object, std::move(to)); })),
      tweenFrom_(owner.guard([&owner](DisplayObject& object, engine::TweenOptions from) {
        owner.transMgr.from(object, std::move(from));
      })) {}

void Trans::extend(std::shared_ptr<DisplayObject> panel, std::function<void()> onPopupComplete) {
  panel_ = std::move(panel);
  onPopupComplete_ = std::move(onPopupComplete);
  origin_ = panel_->position();
  restScale_ = {panel_->xScale(), panel_->yScale()};
}

engine::Point Trans::startOf(const PopupOptions& options) const {
  const engine::Point from = options.from.value_or(origin_);
  return {options.x.value_or(from.x), options.y.value_or(from.y)};
}

void Trans::popup(PopupOptions options) {
  const engine::Point from = startOf(options);
  const double scale = options.scale.value_or(originScale_);
  if (options.from && options.scale) {
    origin_ = from;
    originScale_ = scale;
  }
  const Easing easing = options.easing.value_or(Easing::linear);
  comeIn({.time = options.time, .easing = easing, .x = from.x, .y = from.y, .xScale = scale, .yScale = scale},
         std::move(options.onComplete), 250);
  // With the same easing, a panel that swings into place would turn transparent again on its way back.
  tweenFrom_(*panel_, {.time = easing == Easing::outElastic ? 80 : options.time, .alpha = 0});
}

void Trans::moveIn(PopupOptions options) {
  const engine::Point from = startOf(options);
  comeIn({.time = options.time, .easing = options.easing.value_or(Easing::outElastic), .x = from.x, .y = from.y},
         std::move(options.onComplete), options.time);
}

void Trans::comeIn(engine::TweenOptions from, std::function<void()> onComplete, double backdropTime) {
  setVisible(true);
  stopReceiveTouchEvent(true);
  from.onComplete = guard([this, onComplete](auto&) {
    stopReceiveTouchEvent(false);
    if (onPopupComplete_) onPopupComplete_();
    if (onComplete) onComplete();
  });
  tweenFrom_(*panel_, std::move(from));
  tweenFrom_(child(0), {.time = backdropTime, .alpha = 0});
}

void Trans::onClose(std::function<void()> callback, Easing easing) {
  stopReceiveTouchEvent(true);
  tweenTo_(*panel_, {.time = 250,
                     .easing = easing,
                     .x = origin_.x,
                     .y = origin_.y,
                     .xScale = originScale_,
                     .yScale = originScale_,
                     .onComplete = guard([callback](auto&) {
                       if (callback) callback();
                     })});
  tweenTo_(*panel_, {.time = 220, .easing = Easing::inCirc, .alpha = 0});
  tweenTo_(child(0), {.time = 220, .alpha = 0});
}

void Trans::resetTransforms() {
  panel_->setScale(restScale_.x, restScale_.y);
  panel_->setAlpha(1);
  child(0).setAlpha(1);
  stopReceiveTouchEvent(false);
}

void Trans::stopReceiveTouchEvent(bool stop) {
  if (blocker_) std::exchange(blocker_, nullptr)->remove();
  if (stop) blocker_ = lib::newTouchBlocker(*this);
}

}  // namespace app
