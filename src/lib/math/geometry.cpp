#include "lib/math/geometry.hpp"

namespace lib {

using engine::Point;

double angleAt(Point centre, Point first, Point second) {
  if (first == centre || second == centre) return NAN;
  return std::abs(angleTranslate(angleOf(centre, second) - angleOf(centre, first)));
}

double angleTranslate(double degrees) {
  const double rest = std::fmod(degrees, 360);
  return rest > 180 ? rest - 360 : rest < -180 ? rest + 360 : rest;
}

Point rotateAboutPoint(Point point, Point centre, double degrees) {
  const double angle = degrees * M_PI / 180, c = std::cos(angle), s = std::sin(angle);
  const Point way = point - centre;
  return centre + Point{way.x * c - way.y * s, way.x * s + way.y * c};
}

Point clampBoxInToBox(const engine::Bounds& box, const engine::Bounds& into) {
  const auto clamp = [](double low, double high, double least, double most) {
    const double half = (high - low) / 2;
    return low < least ? least + half : high > most ? most - half : low + half;
  };
  return {clamp(box.xMin, box.xMax, into.xMin, into.xMax), clamp(box.yMin, box.yMax, into.yMin, into.yMax)};
}

std::optional<Point> findIntersection(Point a, Point b, Point c, Point d) {
  const Point first = b - a, second = d - c;
  // On which sides of each segment's line do the other one's ends lie?
  const double sideC = det(first, c - a), sideD = det(first, d - a);
  const double sideA = det(second, a - c), sideB = det(second, b - c);
  if (sideC * sideD > 0 || sideA * sideB > 0) return {};
  if (const double turn = det(first, second); turn != 0) return a + first * (det(c - a, second) / turn);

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
  std::vector<Point> answer;
  for (size_t i = 0; i + 1 < line.size(); ++i) {
    const Point from = line[i], way = line[i + 1] - from;
    const double whole = length(way);
    answer.push_back(from);
    for (int n = 1; n * step < whole; ++n) answer.push_back(from + way * (n * step / whole));
  }
  if (!line.empty()) answer.push_back(line.back());
  return answer;
}

}  // namespace lib
