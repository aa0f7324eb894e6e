#pragma once
// Distances, angles, boxes and line segments. y points down, and angles are degrees clockwise on the screen.

#include <optional>
#include <span>
#include <vector>

#include "engine/core/geometry.hpp"

namespace lib {

/// Returns the cross product of two vectors. It is positive if `b` points clockwise of `a`.
inline double det(engine::Point a, engine::Point b) { return a.x * b.y - a.y * b.x; }
inline double length(engine::Point v) { return std::hypot(v.x, v.y); }
inline double distance(engine::Point a, engine::Point b) { return length(b - a); }

/// Returns the direction from `a` to `b`, from -180 to 180: 0 is to the right, and 90 is down.
inline double angleOf(engine::Point a, engine::Point b) { return engine::toDegrees(std::atan2(b.y - a.y, b.x - a.x)); }
/// Returns the angle between two points as seen from the centre, from 0 to 180. It is NaN if one of them is the centre.
double angleAt(engine::Point centre, engine::Point first, engine::Point second);
/// Normalises an angle to the range from -180 to 180.
double angleTranslate(double degrees);
engine::Point rotateAboutPoint(engine::Point, engine::Point centre, double degrees);

/// Tells whether two boxes overlap or touch.
inline bool checkBoxIntersection(const engine::Bounds& a, const engine::Bounds& b) {
  return a.xMax >= b.xMin && a.xMin <= b.xMax && a.yMax >= b.yMin && a.yMin <= b.yMax;
}
inline bool checkBoxInBox(const engine::Bounds& small, const engine::Bounds& big) {
  return small.xMin >= big.xMin && small.yMin >= big.yMin && small.xMax <= big.xMax && small.yMax <= big.yMax;
}
/// Returns the nearest centre for `box` at which it lies inside `into`. A box that is too large is aligned with an edge
/// that it sticks out over, the left or the top one if it sticks out over both.
engine::Point clampBoxInToBox(const engine::Bounds& box, const engine::Bounds& into);

/// Returns the point where the segments a-b and c-d cross or touch, or nothing. If they overlap along one line, it
/// returns an end of one that lies on the other.
std::optional<engine::Point> findIntersection(engine::Point a, engine::Point b, engine::Point c, engine::Point d);

/// Returns a polyline with extra points every `step` units along each of its segments. `step` must be positive.
std::vector<engine::Point> linearInterpolation(std::span<const engine::Point> line, double step);

}  // namespace lib
