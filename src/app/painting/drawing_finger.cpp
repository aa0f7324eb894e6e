#include "app/painting/drawing_finger.hpp"

#include <algorithm>
#include <utility>

#include "engine/run.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace drawing_finger {

// A millimetre is about 10 units on a tablet, and 24 on a phone.
constexpr double shortestStep = 20;  // units; less is no move
constexpr double tremble = 70;       // units that a hand moves before it rests again
constexpr double restTime = 150;     // ms without a move
constexpr double longRest = 1000;    // ms; whoever draws a line or a dot seldom waits so long

}  // namespace drawing_finger

bool DrawingFinger::Finger::rests() const { return engine::run().now - moveTime >= drawing_finger::restTime; }

bool DrawingFinger::Finger::hasMoved() const { return travelled >= drawing_finger::tremble; }

bool DrawingFinger::Finger::moveTo(engine::Point to) {
  const double step = lib::distance(place, to);
  if (step < drawing_finger::shortestStep) return false;
  if (rests() && !hasMoved()) travelled = 0;  // what it did before it rested was a tremble
  travelled = std::max(travelled + step, lib::distance(start, to));
  place = to;
  moveTime = engine::run().now;
  return true;
}

std::optional<engine::Point> DrawingFinger::follow(const engine::TouchEvent& event) {
  using drawing_finger::tremble;
  std::erase_if(fingers_, [](const Finger& finger) { return !engine::run().touches->isDown(finger.id); });
  Finger* const finger = find(event.id);
  if (!finger) return event.endsTouch() ? std::nullopt : add(event);
  const bool moved = finger->moveTo(event.point());
  if (event.id == id_) hasLine_ |= finger->hasMoved();
  if (event.id == id_ || finger->isHand) return {};

  Finger* const drawing = find(id_);
  // While nobody draws, what lifts after a rest is a hand that has come down beside a tap.
  const bool tapped = event.phase == engine::TouchPhase::ended && (drawing || !finger->rests());
  if (!moved && !tapped) return {};
  // Whoever draws and only trembles loses the brush to one that has gone further by more than a tremble.
  const double toBeat = drawing ? drawing->travelled : 0;
  if (toBeat >= tremble || finger->travelled < toBeat + tremble) return {};
  if (drawing) drawing->isHand = true;
  return begin(*finger);
}

std::optional<engine::Point> DrawingFinger::add(const engine::TouchEvent& event) {
  Finger added{event.id, event.point(), event.time};
  if (Finger* const drawing = find(id_)) {
    if (!drawing->hasMoved()) {
      // Beside a finger that rests, the first move or a tap is enough to get the brush.
      if (drawing->rests()) added.travelled = drawing->travelled + drawing_finger::tremble;
    } else if (event.time - drawing->moveTime >= drawing_finger::longRest) {
      // It pauses, or is a hand that has slid. From now on, whoever moves further draws.
      *drawing = {id_, drawing->place, event.time};
    }
    fingers_.push_back(added);
    return {};
  }
  markHands();
  fingers_.push_back(added);
  return begin(fingers_.back());
}

DrawingFinger::Finger* DrawingFinger::find(engine::TouchId id) {
  const auto finger = std::ranges::find(fingers_, id, &Finger::id);
  return finger == fingers_.end() ? nullptr : &*finger;
}

engine::Point DrawingFinger::begin(Finger& finger) {
  id_ = finger.id;
  hasLine_ = false;
  finger.travelled = 0;
  return finger.start;
}

void DrawingFinger::end() {
  const bool hadLine = std::exchange(hasLine_, false);
  std::erase_if(fingers_, [this](const Finger& finger) { return finger.id == id_; });
  if (!std::exchange(id_, 0)) return;
  if (hadLine) markHands();
  for (Finger& other : fingers_) {
    other.isHand |= other.rests();
    // After a mere tap, the first move of another one is enough.
    other.travelled = hadLine ? 0 : drawing_finger::tremble;
  }
}

bool DrawingFinger::dropHand() {
  Finger* const drawing = find(id_);
  if (!drawing || hasLine_ || !drawing->rests()) return false;
  if (engine::run().now - drawing->startTime < drawing_finger::longRest) return false;  // it may make a slow dot
  drawing->travelled = 0;
  id_ = 0;
  return true;
}

void DrawingFinger::markHands() {
  for (Finger& finger : fingers_) finger.isHand |= engine::run().now - finger.startTime >= drawing_finger::restTime;
}

}  // namespace app
