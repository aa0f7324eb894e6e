#include "lib/touch/steer.hpp"

#include "lib/math/geometry.hpp"
#include "lib/math/numbers.hpp"

namespace lib {

void Steer::disable() {
  Control::disable();
  transitions_.cancelAll();
}

void Steer::onBegan(ControlEvent& event) {
  angle_ = fingerAngle(event);
  transitions_.cancelAll();
}

void Steer::onMoved(ControlEvent& event) {
  constexpr double lock = 70;        // degrees to each side
  constexpr double deadZone = 0.11;  // a smaller deflection is reported as 0
  const double left = initAngle_ - lock, right = initAngle_ + lock;
  const double angle = fingerAngle(event);
  const double turn = angleTranslate(angle - std::exchange(angle_, angle));
  const double before = angleTranslate(target().rotation());
  if (!(before > right && turn > 0) && !(before < left && turn < 0)) target().rotate(turn);
  event.direction = sign(before);
  const double share = std::abs(before / left);
  event.value = share >= deadZone ? event.direction * share : 0;
  onControl_(event);
}

void Steer::onEnded(ControlEvent& event) {
  transitions_.to(target(), {.time = 300, .easing = engine::Easing::outElastic, .rotation = 0});
  onControl_(event);
}

double Steer::fingerAngle(const ControlEvent& event) const {
  return angleOf((base_ ? *base_ : target()).toContent({}), event.point());
}

}  // namespace lib
