#include "lib/touch/joystick.hpp"

#include "lib/math/geometry.hpp"

namespace lib {

Joystick::Joystick(engine::DisplayObject& target, Options options)
    : Control(target, options.touchRegion, options.onControl), base_(options.base), radius_(options.radius) {
  if (!base_) throw engine::Error("A joystick needs a base");
}

void Joystick::onBegan(ControlEvent& event) { angle_ = angleOf(base_->toContent({}), event.point()); }

void Joystick::onMoved(ControlEvent& event) {
  constexpr double smallestStep = 5;  // degrees
  constexpr double frameTime = 17;    // ms, reported in place of 0, so that a caller can divide by it
  event.deltaAngle = angleTranslate(angleOf(base_->toContent({}), event.point()) - angle_);
  if (std::abs(event.deltaAngle) < smallestStep) return;
  angle_ = angleTranslate(angle_ + event.deltaAngle);
  target().rotate(event.deltaAngle);
  event.deltaArcLength = engine::toRadians(event.deltaAngle) * radius_;
  const double time = lap(event);
  event.deltaTime = time > 0 ? time : frameTime;
  onControl_(event);
}

}  // namespace lib
