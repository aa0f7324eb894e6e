#pragma once
// The finger that has the brush or the scissors. Children hold a tablet with a thumb on the edge of the glass, and lay
// the ball of the hand on it. If that came down first, it must not keep the brush from the finger that wants to paint.
//
//   if (event.id != finger_ && !drawing_.yieldsTo(event)) return false;

#include "engine/touch/touch.hpp"

namespace app {

/// Points are in content coordinates.
class DrawingFinger {
 public:
  /// A finger takes the brush.
  void begin(engine::Point);
  void move(engine::Point to);
  /// Whether it has gone further than a resting hand trembles.
  bool hasMoved() const { return hasMoved_; }
  /// Whether the finger of this event gets the brush. It does when the first one has lain still for a while: beside a
  /// finger that has just come down, a knuckle often lands.
  bool yieldsTo(const engine::TouchEvent&) const;

 private:
  engine::Point start_;
  double since_ = 0;  // ms of the frame clock
  bool hasMoved_ = false;
};

}  // namespace app
