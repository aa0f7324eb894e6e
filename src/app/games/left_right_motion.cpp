/*
 * Walks an object along the x axis, a step a frame while its speed is not 0 and no turn is
 * running. A step looks at the edge ahead, tells the object about it or turns it round, then moves
 * it and reports the move. `turnDir` changes `dir_` at once and leaves the mirroring to a tween,
 * which holds back further steps until it is over.
 */
#include "app/games/left_right_motion.hpp"

#include <cmath>

#include "engine/run.hpp"

namespace app {

LeftRightMotion::LeftRightMotion(engine::DisplayObject& object, Options options)
    : Component(object), options_(std::move(options)) {
  if (!options_.context) throw engine::Error("LeftRightMotion needs a context");
  if (!options_.whichDir)
    options_.whichDir = [this](engine::Point content) { return content.x < target().toContent({}).x ? -1 : 1; };
}

void LeftRightMotion::enable() {
  listening_ = options_.context->eachFrame([this](double milliseconds) {
    if (speed_ != 0 && (!turn_ || turn_->over())) step(speed_ * engine::Run::framesIn(milliseconds));
  });
}

void LeftRightMotion::disable() {
  Component::disable();
  if (turn_) turn_->cancel();
}

void LeftRightMotion::move(double speed, int dir) {
  turnDir(dir);
  speed_ = speed;
}

void LeftRightMotion::turnDir(std::optional<int> dir) {
  const int next = dir.value_or(-dir_);
  if ((turn_ && !turn_->over()) || next == dir_) return;
  const double size = std::abs(target().xScale());
  if (size == 0) throw engine::Error("An object without width cannot turn");
  dir_ = next;
  heldAtEdge_ = false;
  // The size has lost its sign above, so earlier turns do not count: a picture that looks left
  // (`objectDir` -1) and walks right gets 1 * size * -1 and is mirrored.
  turn_ = options_.context->transMgr.to(target(), {.time = 200, .xScale = dir_ * size * options_.objectDir});
}

bool LeftRightMotion::arrivedAt(int edge) const {
  const auto& test = edge > 0 ? options_.isArrivedRightEdge : options_.isArrivedLeftEdge;
  return test && test();
}

void LeftRightMotion::step(double length) {
  const auto self = shared_from_this();  // a listener may remove the object
  const auto object = target().ref();
  // Without `heldAtEdge_` the arrival would be reported again in the next frames, as long as the
  // test holds.
  if (!heldAtEdge_ && arrivedAt(dir_)) {
    heldAtEdge_ = true;
    nearEdge_ = dir_;
    if (object->has<EnterEdge>())
      object->dispatch(EnterEdge{nearEdge_});
    else
      turnDir(-nearEdge_);
  } else if (isNearEdge() && dir_ != nearEdge_ && !arrivedAt(nearEdge_)) {
    object->dispatch(LeaveEdge{std::exchange(nearEdge_, 0)});
  }
  // `dir_` may have changed just above: without a listener, a step of 4 that finds the right edge
  // reached already moves by -4.
  object->translate(length * dir_, 0);
  object->dispatch(Moving{isNearEdge()});
}

}  // namespace app
