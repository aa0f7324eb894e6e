#include "lib/touch/slider.hpp"

#include <algorithm>
#include <cmath>

namespace lib {

Slider::Slider(engine::DisplayObject& target, Options options)
    : Control(target, nullptr, options.onControl), region_(options.region) {
  if (region_.empty()) throw engine::Error("Component slider-> Param region is missing!");
}

void Slider::disable() {
  Control::disable();
  onControl_ = {};
}

void Slider::onMoved(ControlEvent& event) {
  slide(event);
  onControl_(event);
}

void Slider::slide(ControlEvent& event) {
  const engine::Point from = target().position(), wanted = from + grip_.step(event, *target().parent());
  const engine::Point to{std::clamp(wanted.x, region_.xMin, region_.xMax),
                         std::clamp(wanted.y, region_.yMin, region_.yMax)};
  target().setPosition(to);
  event.value = upright() ? (to.y - region_.yMin) / region_.height() : (to.x - region_.xMin) / region_.width();
  event.deltaDistance = upright() ? to.y - from.y : to.x - from.x;
  event.deltaTime = lap(event);
}

void SliderStick::disable() {
  Slider::disable();
  transitions_.cancelAll();
}

void SliderStick::onMoved(ControlEvent& event) {
  slide(event);
  event.level = std::lround(event.value * maxLevel_);
  event.value = double(event.level) / maxLevel_;
  if (std::exchange(level_, event.level) != event.level) onControl_(event);
}

void SliderStick::onEnded(ControlEvent&) {
  engine::TweenOptions spring{.time = 300, .easing = engine::Easing::outElastic};
  if (upright())
    spring.y = region_.yMin + region_.height() * level_ / maxLevel_;
  else
    spring.x = region_.xMin + region_.width() * level_ / maxLevel_;
  transitions_.to(target(), std::move(spring));
}

}  // namespace lib
