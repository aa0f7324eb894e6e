#include "lib/math/bezier.hpp"

#include "engine/core/calls.hpp"

namespace lib {

using engine::Point;

namespace bezier {

struct Parts {
  std::vector<Point> left, right;
};

/// Works by de Casteljau's algorithm: the points of each level lie at `t` between those of the level before.
Parts split(std::vector<Point> level, double t) {
  if (!(t >= 0 && t <= 1)) throw engine::Error("t must be in the range [0:1]");
  Parts parts;
  for (; !level.empty(); level.pop_back()) {
    parts.left.push_back(level.front());
    parts.right.insert(parts.right.begin(), level.back());
    for (size_t i = 0; i + 1 < level.size(); ++i) level[i] = level[i] * (1 - t) + level[i + 1] * t;
  }
  return parts;
}

}  // namespace bezier

Point Bezier::eval(double t) const { return bezier::split(controlPoints, t).left.back(); }

void Bezier::translate(double x, double y) {
  for (Point& point : controlPoints) point = point + Point{x, y};
}

void Bezier::degreeUp() {
  const auto old = controlPoints;
  const double count = static_cast<double>(old.size());
  controlPoints.push_back(old.back());
  for (size_t i = 1; i < old.size(); ++i) controlPoints[i] = old[i - 1] * (i / count) + old[i] * (1 - i / count);
}

void Bezier::subdivide(double t) {
  auto [left, right] = bezier::split(controlPoints, t);
  controlPoints = std::move(left);
  controlPoints.insert(controlPoints.end(), right.begin(), right.end());
}

Bezier Bezier::derivation() const {
  std::vector<Point> velocities;
  for (size_t i = 0; i + 1 < controlPoints.size(); ++i)
    velocities.push_back((controlPoints[i + 1] - controlPoints[i]) * degree());
  return Bezier(std::move(velocities));
}

std::vector<Point> Bezier::polygon(int k) const {
  if (k <= 0) return controlPoints;
  const auto [left, right] = bezier::split(controlPoints, 0.5);
  auto line = Bezier(left).polygon(k - 1);
  const auto rest = Bezier(right).polygon(k - 1);
  line.insert(line.end(), rest.begin(), rest.end());
  return line;
}

std::vector<Point> sampleCurve(std::vector<Point> controlPoints, int steps) {
  const Bezier curve(std::move(controlPoints));
  std::vector<Point> points;
  for (int i = 0; i < steps; ++i) points.push_back(curve.eval(double(i) / steps));
  return points;
}

}  // namespace lib
