#include "engine/touch/mouse.hpp"

#include <algorithm>
#include <cmath>

#include "engine/display/object.hpp"
#include "engine/run.hpp"

namespace engine {
namespace mouse {

constexpr std::int64_t firstFinger = -101, secondFinger = -102;  // device numbers that no real finger has
constexpr double startDistance = 200;                            // units between the fingers
constexpr double growthPerNotch = 1.1, mostNotches = 15;
constexpr double degreesPerUnit = 0.3;
// The second finger glides like a real one, because gestures measure long jumps less exactly.
constexpr double notchesPerFrame = 0.4, degreesPerFrame = 6;
constexpr double restTime = 200;  // ms after which the fingers of the wheel lift

double approach(double value, double goal, double step) { return std::clamp(goal, value - step, value + step); }

}  // namespace mouse

Point Mouse::Pinch::secondFinger() const {
  const double angle = toRadians(pose.degrees);
  const double distance = mouse::startDistance * std::pow(mouse::growthPerNotch, pose.notches);
  return centre + Point{std::cos(angle), std::sin(angle)} * distance;
}

void Mouse::press(Button button, Point at) {
  pointer_ = at;
  if (button == Button::left) {
    endPinch();
    leftDown_ = true;
    run().touches->finger(mouse::firstFinger, TouchPhase::began, at);
  } else if (!leftDown_) {
    endPinch();
    rightDown_ = true;
    beginPinch(at);
  }
}

void Mouse::release(Button button, Point at) {
  if (button == Button::right) rightDown_ = false;
  if (button == Button::left && std::exchange(leftDown_, false))
    run().touches->finger(mouse::firstFinger, TouchPhase::ended, at);
}

void Mouse::move(Point to) {
  if (leftDown_) run().touches->finger(mouse::firstFinger, TouchPhase::moved, to);
  if (rightDown_ && pinch_) pinch_->goal.degrees += (to.x - pointer_.x) * mouse::degreesPerUnit;
  pointer_ = to;
}

void Mouse::roll(double notches, Point at) {
  if (leftDown_) return;
  if (!pinch_) beginPinch(at);
  if (!pinch_) return;
  pinch_->goal.notches = std::clamp(pinch_->goal.notches + notches, -mouse::mostNotches, mouse::mostNotches);
}

void Mouse::step() {
  if (!pinch_) return;
  auto& [centre, pose, goal, lastMove] = *pinch_;
  if (pose.notches != goal.notches || pose.degrees != goal.degrees) {
    pose = {mouse::approach(pose.notches, goal.notches, mouse::notchesPerFrame),
            mouse::approach(pose.degrees, goal.degrees, mouse::degreesPerFrame)};
    lastMove = run().now;
    run().touches->finger(mouse::secondFinger, TouchPhase::moved, pinch_->secondFinger());
  } else if (!rightDown_ && run().now - lastMove > mouse::restTime) {
    endPinch();
  }
}

void Mouse::beginPinch(Point at) {
  const auto takesThem = [at](const DisplayObject& object) {
    const auto* twoFingers = object.findData<TakesTwoFingers>();
    return twoFingers && twoFingers->at && twoFingers->at(at);
  };
  const auto topmost = run().touches->topmost(at);
  const DisplayObject* target = topmost.get();
  while (target && !takesThem(*target)) target = target->parent();
  if (!target) return;
  pinch_ = {.centre = at, .lastMove = run().now};
  run().touches->finger(mouse::firstFinger, TouchPhase::began, at);
  run().touches->join(mouse::secondFinger, mouse::firstFinger, pinch_->secondFinger());
}

void Mouse::endPinch() {
  if (!pinch_) return;
  run().touches->finger(mouse::secondFinger, TouchPhase::cancelled, pinch_->secondFinger());
  run().touches->finger(mouse::firstFinger, TouchPhase::cancelled, pinch_->centre);
  pinch_.reset();
}

}  // namespace engine
