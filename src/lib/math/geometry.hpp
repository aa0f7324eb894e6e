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

/// The way from `a` to `b` in degrees, -180 to 180: 0 to the right, 90 downwards.
inline double angleOf(engine::Point a, engine::Point b) { return std::atan2(b.y - a.y, b.x - a.x) * 180 / M_PI; }
/// Between the ways from the centre to two points, 0 to 180 degrees. Not a number when one of them is the centre.
double angleAt(engine::Point centre, engine::Point first, engine::Point second);
/// The same direction between -180 and 180 degrees.
double angleTranslate(double degrees);
engine::Point rotateAboutPoint(engine::Point, engine::Point centre, double degrees);

/// Boxes that only touch count.
inline bool checkBoxIntersection(const engine::Bounds& a, const engine::Bounds& b) {
  return a.xMax >= b.xMin && a.xMin <= b.xMax && a.yMax >= b.yMin && a.yMin <= b.yMax;
}
inline bool checkBoxInBox(const engine::Bounds& small, const engine::Bounds& big) {
  return small.xMin >= big.xMin && small.yMin >= big.yMin && small.xMax <= big.xMax && small.yMax <= big.yMax;
}
/// The centre that a box must take to lie inside another one. What is too large meets the left or upper edge.
engine::Point clampBoxInToBox(const engine::Bounds& box, const engine::Bounds& into);

/// Where two segments cross or touch. Of two that lie on one line and overlap: an end inside the other one.
std::optional<engine::Point> findIntersection(engine::Point a, engine::Point b, engine::Point c, engine::Point d);

/// All points of a line and, between each two of them, one every `step` units from the first.
std::vector<engine::Point> linearInterpolation(std::span<const engine::Point> line, double step);

}  // namespace lib
