#pragma once
// The path of a finger as places for stamps: a smooth curve through the finger's points, at even steps.

#include <optional>
#include <vector>

#include "engine/core/geometry.hpp"

namespace app {

class Stroke {
 public:
  /// The finger's first point. The first stamp lies a step away from it.
  void begin(engine::Point);
  void add(engine::Point);
  /// The places found since the last call, at least `distance` from each other. The curve ends halfway to the
  /// finger's last point.
  std::vector<engine::Point> take(double distance);

 private:
  std::vector<engine::Point> points_;
  engine::Point last_;  // stamp
};

}  // namespace app
