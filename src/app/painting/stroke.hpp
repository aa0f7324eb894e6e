#pragma once
// Turns the path of a finger into places for stamps, at even steps along a smooth curve.

#include <span>
#include <vector>

#include "engine/core/geometry.hpp"

namespace app {

class Stroke {
 public:
  /// Starts a new path at the finger's first point. No stamp lies on that point itself.
  void begin(engine::Point);
  void add(engine::Point);
  /// Returns the places that are new since the last call, at least `distance` units from each other. The curve ends
  /// halfway between the finger's last two points.
  std::vector<engine::Point> take(double distance);
  /// Returns the way to the last place from the one before it, or from the finger's first point to the first place. It
  /// is zero as long as there is no place, as for a tap.
  engine::Point heading() const { return heading_; }

 private:
  std::vector<engine::Point> points_;  // those that the curve has not passed yet, and the two before them
  engine::Point lastPlace_, heading_;
};

/// Returns the places for the stamps of a whole path.
std::vector<engine::Point> smoothLine(std::span<const engine::Point>, double distance);

}  // namespace app
