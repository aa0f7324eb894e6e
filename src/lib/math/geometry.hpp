#pragma once
// Distances, angles, boxes and line segments. y points down, and angles are degrees clockwise on the screen.

#include <array>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/geometry.hpp"

namespace lib {

/// Returns the cross product of two vectors. It is positive if `b` points clockwise of `a`.
inline double det(engine::Point a, engine::Point b) { return a.x * b.y - a.y * b.x; }
inline double length(engine::Point v) { return std::hypot(v.x, v.y); }
inline double distance(engine::Point a, engine::Point b) { return length(b - a); }
inline double dot(engine::Point a, engine::Point b) { return a.x * b.x + a.y * b.y; }
/// Returns the vector at length 1. One without a length stays as it is.
engine::Point norm(engine::Point);
/// Returns the direction of a line along the vector, in radians from -pi/2 to pi/2: both ways along it count as one.
inline double ang(engine::Point v) { return std::atan(v.y / v.x); }
/// Tells whether two points are nearer than `threshold`. A point is never near itself, so that a list can be searched
/// for the neighbours of one of its points.
inline bool isNearby(const engine::Point& a, const engine::Point& b, double threshold) {
  return &a != &b && distance(a, b) < threshold;
}
/// Returns a text such as "(3, 4.5)".
std::string toString(engine::Point);
/// Returns the mean of some points, or of what the projection makes of a range's elements: `midPoint(group.children(),
/// &DisplayObject::position)`. It is NaN for an empty range.
template <class Range, class Projection = std::identity>
engine::Point midPoint(const Range& range, Projection projection = {}) {
  engine::Point sum;
  double count = 0;
  for (const auto& element : range) {
    sum = sum + std::invoke(projection, element);
    ++count;
  }
  return {sum.x / count, sum.y / count};
}

/// Returns the direction from `a` to `b`, from -180 to 180: 0 is to the right, and 90 is down.
inline double angleOf(engine::Point a, engine::Point b) { return engine::toDegrees(std::atan2(b.y - a.y, b.x - a.x)); }
/// Returns the angle between two points as seen from the centre, from 0 to 180. It is NaN if one of them is the centre.
double angleAt(engine::Point centre, engine::Point first, engine::Point second);
/// Returns the angle between the directions from `a` to `b` and from `c` to `d`, from 0 to 180.
double angleAtVectors(engine::Point a, engine::Point b, engine::Point c, engine::Point d);
/// Tells whether a point lies between the rays from the centre through two others, to about a degree.
bool isPointInAngle(engine::Point centre, engine::Point first, engine::Point second, engine::Point);
/// Normalises an angle to the range from -180 to 180.
double angleTranslate(double degrees);
engine::Point rotateAboutPoint(engine::Point, engine::Point centre, double degrees);
/// Returns the corners of a rectangle that is turned about its centre, clockwise from what was its top left.
std::array<engine::Point, 4> applyRectangleShape(engine::Point centre, engine::Size, double degrees);

/// Returns the box with every edge moved outwards by `range` units. A negative range shrinks it.
inline engine::Bounds grown(const engine::Bounds& box, double range) {
  return {box.xMin - range, box.yMin - range, box.xMax + range, box.yMax + range};
}
inline bool checkPointInBox_ext(engine::Point point, const engine::Bounds& box, double range = 0) {
  return grown(box, range).contains(point);
}
/// Tells whether two boxes overlap or touch.
inline bool checkBoxIntersection(const engine::Bounds& a, const engine::Bounds& b) {
  return a.xMax >= b.xMin && a.xMin <= b.xMax && a.yMax >= b.yMin && a.yMin <= b.yMax;
}
inline bool checkBoxInBox(const engine::Bounds& small, const engine::Bounds& big) {
  return small.xMin >= big.xMin && small.yMin >= big.yMin && small.xMax <= big.xMax && small.yMax <= big.yMax;
}
/// These do the same with boxes that are shrunk by so many units at every edge.
inline bool checkBoxIntersection2(const engine::Bounds& a, const engine::Bounds& b, double offsetA = 0,
                                  double offsetB = 0) {
  return checkBoxIntersection(grown(a, -offsetA), grown(b, -offsetB));
}
inline bool checkBoxInBox2(const engine::Bounds& small, const engine::Bounds& big, double offset = 0) {
  return checkBoxInBox(grown(small, -offset), big);
}
/// Does the same with boxes that are scaled about their centres.
bool checkBoxIntersection3(const engine::Bounds& a, const engine::Bounds& b, double scaleA, double scaleB);
/// Returns the centre for `box` at which it touches a corner of `from`, on the side towards which it lies. A box that
/// does not overlap `from` stays where it is.
engine::Point rejectBB(const engine::Bounds& box, const engine::Bounds& from);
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
  bool onSegment() const { return t >= 0 && t <= 1; }  // otherwise it lies beyond `a` or `b`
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
