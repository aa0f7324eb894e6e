#include "app/controls/animation.hpp"

#include "engine/run.hpp"

namespace app::Animation {
namespace {

void breatheAbout(engine::Point scale, engine::DisplayObject& object, double time, double delta,
                  lib::TransitionManager* transMgr) {
  engine::TweenOptions leg{.time = time, .xScale = scale.x + delta, .yScale = scale.y + delta};
  leg.onComplete = [=](engine::DisplayObject& same) { breatheAbout(scale, same, time, -delta, transMgr); };
  if (transMgr)
    transMgr->to(object, std::move(leg));
  else
    engine::run().tweens->to(object, std::move(leg));
}

}  // namespace

void breath(engine::DisplayObject& object, double time, double delta, lib::TransitionManager* transMgr) {
  breatheAbout({object.xScale(), object.yScale()}, object, time, delta, transMgr);
}

}  // namespace app::Animation
