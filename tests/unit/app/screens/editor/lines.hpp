#pragma once
// Lines on the screen for a finger to follow.

#include <vector>

#include "lib/math/geometry.hpp"

using Line = std::vector<engine::Point>;

/// Returns `steps` + 1 points on a circle, from its rightmost point clockwise for so many turns.
inline Line arc(engine::Point centre, double radius, double turns = 1.05, int steps = 16) {
  Line line;
  for (int i = 0; i <= steps; ++i)
    line.push_back(centre + lib::rotateAboutPoint({radius, 0}, {}, 360 * turns * i / steps));
  return line;
}

/// Returns a closed loop around a box, from its top left corner.
inline Line boxLoop(engine::Point centre, engine::Size size) {
  const auto [left, top, right, bottom] = engine::Bounds::around(centre, size);
  return {{left, top}, {right, top}, {right, bottom}, {left, bottom}, {left, top}};
}
