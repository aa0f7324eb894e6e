#include "lib/math/geometry.hpp"

namespace lib {

using engine::Point;

double angleAt(Point centre, Point first, Point second) {
  if (first == centre || second == centre) return NAN;
  return std::abs(angleTranslate(angleOf(centre, second) - angleOf(centre, first)));
}

double angleTranslate(double degrees) {
  const double rest = std::fmod(degrees, 360);
  if (rest > 180) return rest - 360;
  return rest < -180 ? rest + 360 : rest;
}

Point rotateAboutPoint(Point point, Point centre, double degrees) {
  const double angle = engine::toRadians(degrees), c = std::cos(angle), s = std::sin(angle);
  const Point way = point - centre;
  return centre + Point{way.x * c - way.y * s, way.x * s + way.y * c};
}

Point clampBoxInToBox(const engine::Bounds& box, const engine::Bounds& into) {
  const auto clamp = [](double low, double high, double least, double most) {
    const double half = (high - low) / 2;
    if (low < least) return least + half;
    return high > most ? most - half : low + half;
  };
  return {clamp(box.xMin, box.xMax, into.xMin, into.xMax), clamp(box.yMin, box.yMax, into.yMin, into.yMax)};
}

std::optional<Point> findIntersection(Point a, Point b, Point c, Point d) {
  const Point first = b - a, second = d - c;
  // The segments miss each other if both ends of one lie on the same side of the other.
  const double sideC = det(first, c - a), sideD = det(first, d - a);
  const double sideA = det(second, a - c), sideB = det(second, b - c);
  if (sideC * sideD > 0 || sideA * sideB > 0) return {};
  if (const double turn = det(first, second); turn != 0) return a + first * (det(c - a, second) / turn);

  // The segments lie on one line.
  const auto between = [](Point p, Point from, Point to) {
    return std::min(from.x, to.x) <= p.x && p.x <= std::max(from.x, to.x) && std::min(from.y, to.y) <= p.y &&
           p.y <= std::max(from.y, to.y);
  };
  if (between(c, a, b)) return c;
  if (between(d, a, b)) return d;
  if (between(a, c, d)) return a;
  return {};
}

std::vector<Point> linearInterpolation(std::span<const Point> line, double step) {
  std::vector<Point> points;
  for (size_t i = 0; i + 1 < line.size(); ++i) {
    const Point from = line[i], way = line[i + 1] - from;
    const double whole = length(way);
    points.push_back(from);
    for (int n = 1; n * step < whole; ++n) points.push_back(from + way * (n * step / whole));
  }
  if (!line.empty()) points.push_back(line.back());
  return points;
}

}  // namespace lib
