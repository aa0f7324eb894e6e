#pragma once
// Turns the mouse into fingers. The left button is one finger. The wheel and a sideways drag with the right button are
// two: one rests under the pointer, and the other moves away from it or around it. So whatever two fingers size or
// turn, the mouse sizes or turns about the pointer. They come down only on what has `TakesTwoFingers`, so that they
// press and paint nothing else, and end as cancelled, so that they never tap or drop anything.
//
// Points are in content coordinates.

#include <functional>
#include <optional>

#include "engine/touch/touch.hpp"

namespace engine {

/// Is attached to an object that two fingers can size or turn.
struct TakesTwoFingers {
  /// Tells whether they may come down at a point. While it is empty, they may not.
  std::function<bool(Point)> at;
};

class Mouse {
 public:
  enum class Button { left, right };

  void press(Button, Point);
  void release(Button, Point);
  void move(Point);
  /// Turns the wheel. Positive notches, away from the user, spread the two fingers.
  void roll(double notches, Point);
  /// Moves the two fingers on. Call it once a frame, before the touches are delivered.
  void step();

 private:
  /// The place of the second finger relative to the first: its distance in notches of the wheel, and its direction.
  struct Pose {
    double notches = 0, degrees = 0;
  };
  struct Pinch {
    Point centre;
    Pose pose = {}, goal = {};  // the pose glides towards the goal
    double lastMove = 0;        // ms of the frame clock
    Point secondFinger() const;
  };
  /// Puts the two fingers down, if what lies there takes them.
  void beginPinch(Point);
  void endPinch();

  bool leftDown_ = false, rightDown_ = false;
  Point pointer_;
  std::optional<Pinch> pinch_;
};

}  // namespace engine
