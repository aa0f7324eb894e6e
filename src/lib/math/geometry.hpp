#pragma once
// Points, lines and what lies between them.

#include <optional>
#include <span>
#include <vector>

#include "engine/core/geometry.hpp"

namespace lib {

/// Positive when `b` lies clockwise of `a` on the screen.
inline double det(engine::Point a, engine::Point b) { return a.x * b.y - a.y * b.x; }
inline double length(engine::Point v) { return std::hypot(v.x, v.y); }
inline double distance(engine::Point a, engine::Point b) { return length(b - a); }

/// Where two segments cross or touch. Of two that lie on one line and overlap: an end inside the other one.
std::optional<engine::Point> findIntersection(engine::Point a, engine::Point b, engine::Point c, engine::Point d);

/// All points of a line and, between each two of them, one every `step` units from the first.
std::vector<engine::Point> linearInterpolation(std::span<const engine::Point> line, double step);

}  // namespace lib
