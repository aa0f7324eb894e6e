#include "app/screens/editor/sliding.hpp"

#include <utility>

namespace app {

Sliding::Sliding(lib::Context& ctx, std::shared_ptr<engine::DisplayObject> object, engine::Point wayOut)
    : transMgr_(&ctx.transMgr), object_(std::move(object)), initPos_(object_->position()), hidePos_(initPos_ + wayOut) {
  object_->setPosition(hidePos_);
  object_->setVisible(false);
}

void Sliding::show(double time, const lib::Callback<>& onComplete) {
  if (std::exchange(shown_, true)) return onComplete();
  object_->setVisible(true);
  lib::objectTransIn(*object_, slideTo(initPos_, time, onComplete));
}

void Sliding::hide(double time, const lib::Callback<>& onComplete) {
  if (!std::exchange(shown_, false)) return onComplete();
  lib::objectTransOut(*object_, slideTo(hidePos_, time, onComplete));
}

void Sliding::setShown(bool shown) {
  if (shown)
    show();
  else
    hide();
}

lib::Slide Sliding::slideTo(engine::Point to, double time, const lib::Callback<>& onComplete) const {
  const auto arrive = [shown = shown_, onComplete](engine::DisplayObject& object) {
    object.setVisible(shown);
    onComplete();
  };
  return {.time = time,
          .easing = engine::Easing::outQuad,
          .x = to.x,
          .y = to.y,
          .transMgr = transMgr_,
          .onComplete = arrive};
}

}  // namespace app
