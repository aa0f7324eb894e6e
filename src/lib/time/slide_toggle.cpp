/*
 * Stores the requested side on the object itself and starts a tween only when that side changes.
 * Both public functions go through slideTo(), which replaces the object's running tweens with the
 * new one.
 */
#include "lib/time/slide_toggle.hpp"

#include "engine/run.hpp"

namespace lib {
namespace {

// `unknown` is the zero value and equals neither side, so a request compared with it always counts
// as a change.
enum class SlideSide { unknown, in, out };

bool slideTo(SlideSide side, engine::DisplayObject& object, const Slide& slide) {
  // The side is recorded when the slide starts, not when it ends, so the opposite request gets
  // through in mid-slide.
  if (std::exchange(object.data<SlideSide>(), side) == side) return false;
  const engine::TweenOptions tween{.time = slide.time,
                                   .delay = slide.delay,
                                   .easing = slide.easing,
                                   .x = slide.x,
                                   .y = slide.y,
                                   .xScale = slide.xScale,
                                   .yScale = slide.yScale,
                                   .rotation = slide.rotation,
                                   .alpha = slide.alpha,
                                   .width = slide.width,
                                   .height = slide.height,
                                   .delta = slide.delta,
                                   .onComplete = slide.onComplete};
  // Generic, because the two tween owners have different types. A TransitionManager cancels only
  // tweens that it started itself, so calls for one object need the same `transMgr` to replace
  // each other.
  const auto restart = [&](auto& tweens) {
    tweens.cancel(object);
    tweens.to(object, tween);
  };
  slide.transMgr ? restart(*slide.transMgr) : restart(*engine::run().tweens);
  return true;
}

}  // namespace

bool objectTransIn(engine::DisplayObject& object, const Slide& slide) { return slideTo(SlideSide::in, object, slide); }

bool objectTransOut(engine::DisplayObject& object, const Slide& slide) {
  return slideTo(SlideSide::out, object, slide);
}

}  // namespace lib
