#pragma once
// The curved flight of the child's tomato, in content coordinates.

#include "engine/core/geometry.hpp"

namespace app::hide_and_shoot {

/// A quadratic Bézier curve that bows upwards, towards the side from which the throw starts. It goes by the time
/// played, so the flight takes as long at every frame rate.
class ShootAnimation {
 public:
  /// `time` is in ms, and above 0.
  ShootAnimation(double time, engine::Point from, engine::Point to);

  /// Lets `delta` ms pass and returns the new position. At the end that is exactly `to`.
  engine::Point advance(double delta);
  bool isOver() const { return timePast_ >= time_; }

 private:
  double time_, timePast_ = 0;
  engine::Point from_, control_, to_;
};

}  // namespace app::hide_and_shoot
