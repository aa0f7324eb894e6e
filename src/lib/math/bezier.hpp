#pragma once
// Bézier curves of any degree: a line has two control points, a quadratic curve three, a cubic one four.
//
//   for (Point place : sampleCurve({{from, bend, to}}, 30)) sparkle(place);

#include <span>
#include <vector>

#include "engine/core/geometry.hpp"

namespace lib {

class Bezier {
 public:
  /// The curve begins at the first point and ends at the last. There must be at least one.
  explicit Bezier(std::vector<engine::Point> controlPoints) : controlPoints(std::move(controlPoints)) {}
  std::vector<engine::Point> controlPoints;

  int degree() const { return static_cast<int>(controlPoints.size()) - 1; }
  /// Returns the point at `t`, from 0 at the start to 1 at the end. Throws for a `t` beyond these.
  engine::Point eval(double t) const;
  void translate(double x, double y);
  /// Adds a control point without changing the curve.
  void degreeUp();
  /// Replaces the control points by those of the two parts on both sides of `t`, so that the point there stands twice.
  /// As a single curve they have another form.
  void subdivide(double t = 0.5);
  /// Returns the curve of the velocities, whose degree is lower by one. The curve must have a degree.
  Bezier derivation() const;
  /// Returns a polyline close to the curve: the control points of the 2^k parts that k halvings give.
  std::vector<engine::Point> polygon(int k = 3) const;
};

/// Returns a point of the curve that bends from `start` towards `bend` and on to `end`, which it reaches at the `t` 1.
/// A `Bezier` of these three points gives the same, but this allocates nothing, so it serves in every frame.
inline engine::Point pointOnBend(engine::Point start, engine::Point bend, engine::Point end, double t) {
  const double rest = 1 - t;
  return start * (rest * rest) + bend * (2 * t * rest) + end * (t * t);
}

/// Returns so many points at even parameters along a curve, from its start on. The end is not among them.
std::vector<engine::Point> sampleCurve(std::vector<engine::Point> controlPoints, int steps = 150);

}  // namespace lib
