#pragma once
// Distances, angles, boxes and line segments. y points down, and angles are degrees clockwise on the screen.

#include <optional>
#include <span>
#include <utility>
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
/// Returns the angle between the directions from `a` to `b` and from `c` to `d`, from 0 to 180.
double angleAtVectors(engine::Point a, engine::Point b, engine::Point c, engine::Point d);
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

/// Returns all ends of the segments at which an overlap along one line begins or ends, or else the point where they
/// meet. If `endsCount` is false, touching at an end is no meeting.
std::vector<engine::Point> segmentsIntersection(engine::Point a, engine::Point b, engine::Point c, engine::Point d,
                                                bool endsCount = true);
/// Returns how far along a-b and along c-d their lines meet: 0 is at the start and 1 at the end. Parallel lines never
/// do.
std::optional<std::pair<double, double>> twoLinesIntersection(engine::Point a, engine::Point b, engine::Point c,
                                                              engine::Point d);

/// A point `at` on the line from `a` to `b`, which it passes at `t`, from 0 at `a` to 1 at `b`.
struct OnLine {
  engine::Point at;
  double t;
  bool onSegment() const { return t >= 0 && t <= 1; }
};
/// Returns the nearest point of the whole line. The points `a` and `b` must differ.
OnLine projectPointLine(engine::Point, engine::Point a, engine::Point b);
/// Returns the nearest point between `a` and `b`.
OnLine hit(engine::Point, engine::Point a, engine::Point b);

/// Returns the segment moved sideways, to the right of its direction as seen on the screen.
std::pair<engine::Point, engine::Point> offsetSegment(engine::Point a, engine::Point b, double distance);
/// Moves every edge of a polygon that runs clockwise on the screen inwards. Corners never vanish, so a polygon that is
/// too narrow turns inside out; see `Offset` for one that does not.
std::vector<engine::Point> zoomPolygon(std::span<const engine::Point>, double distance);

/// Returns a polyline with extra points every `step` units along each of its segments. `step` must be positive.
std::vector<engine::Point> linearInterpolation(std::span<const engine::Point> line, double step);

}  // namespace lib
