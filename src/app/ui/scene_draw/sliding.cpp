/*
 * Moves an object between its shown and its hidden position; show and hide both go through slide,
 * which keeps the wanted side in shown_.
 */
#include "app/ui/scene_draw/sliding.hpp"

#include <utility>

namespace app {

Sliding::Sliding(lib::Context& ctx, std::shared_ptr<engine::DisplayObject> object, engine::Point wayOut)
    : transMgr_(&ctx.transMgr), object_(std::move(object)), initPos_(object_->position()), hidePos_(initPos_ + wayOut) {
  object_->setPosition(hidePos_);
  object_->setVisible(false);
}

void Sliding::show(double time, const lib::Callback<>& onComplete) { slide(true, time, onComplete); }

void Sliding::hide(double time, const lib::Callback<>& onComplete) { slide(false, time, onComplete); }

void Sliding::slide(bool in, double time, const lib::Callback<>& onComplete) {
  // shown_ changes when a slide starts, not when it ends, so a repeated request during the slide
  // also returns here.
  if (std::exchange(shown_, in) == in) return onComplete();
  const auto arrive = [in, onComplete](engine::DisplayObject& object) {
    object.setVisible(in);
    onComplete();
  };
  const engine::Point to = in ? initPos_ : hidePos_;
  object_->setVisible(true);
  // An earlier slide left running would pull towards the other side, and its end could hide an
  // object just shown.
  transMgr_->cancel(*object_);
  transMgr_->to(*object_,
                {.time = time, .easing = engine::Easing::outQuad, .x = to.x, .y = to.y, .onComplete = arrive});
}

}  // namespace app
