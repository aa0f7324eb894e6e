/*
 * Computes with points, angles, boxes and segments in functions that share no state. The segment
 * functions rest on `det`: its sign tells the side of a line, and the quotient of two gives a
 * place along it. `segmentsIntersection` builds on `findIntersection`, which it also uses to test
 * whether a point lies on a segment, by passing the point as both ends.
 */
#include "lib/math/geometry.hpp"

#include <algorithm>
#include <array>
#include <cstdio>

namespace lib {

using engine::Point;

Point norm(Point v) {
  const double whole = length(v);
  return whole > 0 ? v * (1 / whole) : v;
}

std::string toString(Point v) {
  char text[64];
  std::snprintf(text, sizeof text, "(%.14g, %.14g)", v.x, v.y);
  return text;
}

double angleAt(Point centre, Point first, Point second) { return angleAtVectors(centre, first, centre, second); }

double angleAtVectors(Point a, Point b, Point c, Point d) {
  // Without this, a vector without length would get the direction 0 from atan2, like one to the
  // right.
  if (a == b || c == d) return NAN;
  return std::abs(angleTranslate(angleOf(c, d) - angleOf(a, b)));
}

bool isPointInAngle(Point centre, Point first, Point second, Point point) {
  // Outside the angle the parts add up to more than the whole, such as 80 + 20 against 60. A point
  // on the centre gives NaN, and so false.
  return std::round(angleAt(centre, first, second)) >=
         std::round(angleAt(centre, first, point) + angleAt(centre, point, second));
}

double angleTranslate(double degrees) {
  // The remainder keeps the sign of the angle, so both sides need a correction: 190 becomes -170,
  // and -190 becomes 170.
  const double rest = std::fmod(degrees, 360);
  if (rest > 180) return rest - 360;
  return rest < -180 ? rest + 360 : rest;
}

Point rotateAboutPoint(Point point, Point centre, double degrees) {
  const double angle = engine::toRadians(degrees), c = std::cos(angle), s = std::sin(angle);
  const Point way = point - centre;
  return centre + Point{way.x * c - way.y * s, way.x * s + way.y * c};
}

std::array<Point, 4> applyRectangleShape(Point centre, engine::Size size, double degrees) {
  const double x = size.width / 2, y = size.height / 2;
  std::array<Point, 4> corners{{{-x, -y}, {x, -y}, {x, y}, {-x, y}}};
  for (Point& corner : corners) corner = centre + rotateAboutPoint(corner, {}, degrees);
  return corners;
}

bool checkBoxIntersection3(const engine::Bounds& a, const engine::Bounds& b, double scaleA, double scaleB) {
  const auto scaled = [](const engine::Bounds& box, double scale) {
    return engine::Bounds::around(box.centre(), {box.width() * scale, box.height() * scale});
  };
  return checkBoxIntersection(scaled(a, scaleA), scaled(b, scaleB));
}

Point rejectBB(const engine::Bounds& box, const engine::Bounds& from) {
  const Point centre = box.centre(), other = from.centre();
  if (!checkBoxIntersection(box, from)) return centre;
  // Both axes move, even if one would do. If `from` reaches from 0 to 100 both ways, a box of 20
  // by 20 centred on (30, 60) goes to (-10, 110).
  const bool left = box.xMin < from.xMin || centre.x < other.x, above = box.yMin < from.yMin || centre.y < other.y;
  return {left ? from.xMin - box.width() / 2 : from.xMax + box.width() / 2,
          above ? from.yMin - box.height() / 2 : from.yMax + box.height() / 2};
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
  // The boxes are compared first: by rounding, segments that lie apart on one line can seem to cross.
  const engine::Bounds shared{
      std::max(std::min(a.x, b.x), std::min(c.x, d.x)), std::max(std::min(a.y, b.y), std::min(c.y, d.y)),
      std::min(std::max(a.x, b.x), std::max(c.x, d.x)), std::min(std::max(a.y, b.y), std::max(c.y, d.y))};
  if (shared.xMin > shared.xMax || shared.yMin > shared.yMax) return {};

  // The segments miss each other if both ends of one lie on the same side of the other.
  const Point first = b - a, second = d - c;
  const double sideC = det(first, c - a), sideD = det(first, d - a);
  const double sideA = det(second, a - c), sideB = det(second, b - c);
  // A product of 0 means that an end lies on the other line, so touching counts. It is also 0 for
  // a segment whose ends are equal.
  if (sideC * sideD > 0 || sideA * sideB > 0) return {};
  if (const double turn = det(first, second); turn != 0) {
    // Rounding may push this point slightly off the segments, so it is held inside their shared
    // box, which the first check has shown not to be inverted.
    const Point meet = a + first * (det(c - a, second) / turn);
    return Point{std::clamp(meet.x, shared.xMin, shared.xMax), std::clamp(meet.y, shared.yMin, shared.yMax)};
  }
  // They overlap along one line.
  return shared.contains(c) ? c : shared.contains(d) ? d : a;
}

std::vector<Point> segmentsIntersection(Point a, Point b, Point c, Point d, bool endsCount) {
  const auto meet = findIntersection(a, b, c, d);
  if (!meet) return {};
  std::vector<Point> points;
  if (det(b - a, d - c) != 0) {
    points.push_back(*meet);
  } else {
    // An end belongs to the overlap if it lies on both segments. For 0 to 10 and 4 to 20 on one
    // line, this gives 10 and 4.
    for (const Point end : {a, b, c, d})
      if (findIntersection(a, b, end, end) && findIntersection(c, d, end, end) && !std::ranges::count(points, end))
        points.push_back(end);
  }
  // An overlap with a length has two points, so `endsCount` affects only a single touch.
  const bool atAnEnd = points.size() == 1 && std::ranges::count(std::array{a, b, c, d}, points.front());
  if (atAnEnd && !endsCount) return {};
  return points;
}

std::optional<std::pair<double, double>> twoLinesIntersection(Point a, Point b, Point c, Point d) {
  const double turn = det(b - a, d - c);
  if (turn == 0) return {};
  return std::pair(det(c - a, d - c) / turn, det(c - a, b - a) / turn);
}

OnLine projectPointLine(Point point, Point a, Point b) {
  const Point way = b - a, from = point - a;
  const double t = (from.x * way.x + from.y * way.y) / (way.x * way.x + way.y * way.y);
  return {a + way * t, t};
}

OnLine hit(Point point, Point a, Point b) {
  // Equal ends would divide 0 by 0, so they are caught first.
  const double t = a == b ? 0 : std::clamp(projectPointLine(point, a, b).t, 0.0, 1.0);
  return {a + (b - a) * t, t};
}

std::pair<Point, Point> offsetSegment(Point a, Point b, double distance) {
  const Point way = b - a, side = Point{-way.y, way.x} * (distance / length(way));
  return {a + side, b + side};
}

std::vector<Point> zoomPolygon(std::span<const Point> points, double distance) {
  std::vector<Point> moved;
  for (size_t i = 0, count = points.size(); i < count; ++i) {
    const Point in = points[i] - points[(i + count - 1) % count], out = points[(i + 1) % count] - points[i];
    const Point e = in * (1 / length(in)), f = out * (1 / length(out));
    const Point sides{-e.y - f.y, e.x + f.x};  // the sum of both edges' normals
    // Dividing by 1 plus the cosine between the edges moves both by the whole distance. At a
    // square's top left corner the sum is (1, 1) and the cosine 0, so a distance of 2 moves it by
    // (2, 2). No edge may turn straight back, as the divisor would be 0.
    moved.push_back(points[i] + sides * (distance / (1 + e.x * f.x + e.y * f.y)));
  }
  return moved;
}

std::vector<Point> linearInterpolation(std::span<const Point> line, double step) {
  std::vector<Point> points;
  for (size_t i = 0; i + 1 < line.size(); ++i) {
    const Point from = line[i], way = line[i + 1] - from;
    const double whole = length(way);
    points.push_back(from);
    // The segment's end is left out, as the next segment or the last line adds it: a length of 10
    // with a step of 5 gives 0, 5 and 10.
    for (int n = 1; n * step < whole; ++n) points.push_back(from + way * (n * step / whole));
  }
  if (!line.empty()) points.push_back(line.back());
  return points;
}

}  // namespace lib
