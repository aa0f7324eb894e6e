#include "engine/graphics/outline.hpp"

#include <algorithm>
#include <utility>

namespace engine {
namespace outline {

/// The opaque pixels of a picture.
struct Area {
  const Picture& picture;
  std::vector<bool> walked = std::vector<bool>(size_t(picture.width) * picture.height);  // along a pixel's top

  size_t index(int x, int y) const { return size_t(y) * picture.width + x; }
  bool has(int x, int y) const {
    return x >= 0 && y >= 0 && x < picture.width && y < picture.height && picture.pixels[index(x, y) * 4 + 3] >= 128;
  }
};

/// Walks along the pixels' sides, the area on the right hand, and notes the middle of each side: so the line never
/// meets itself, not even where two pixels touch at a corner.
std::vector<Point> walk(Area& area, int startX, int startY) {
  std::vector<Point> line;
  int x = startX, y = startY, dx = 1, dy = 0;
  do {
    if (dx == 1) area.walked[area.index(x, y)] = true;
    line.push_back({x + dx / 2.0, y + dy / 2.0});
    x += dx;
    y += dy;
    // The pixels ahead, on the right and on the left: a corner belongs to the pixel whose centre lies at its diagonal.
    const auto ahead = [&](int sx, int sy) { return area.has(x + (dx + sx - 1) / 2, y + (dy + sy - 1) / 2); };
    const int rightX = -dy, rightY = dx;
    if (!ahead(rightX, rightY)) {
      dx = rightX;
      dy = rightY;
    } else if (ahead(-rightX, -rightY)) {
      dx = -rightX;
      dy = -rightY;
    }
  } while (x != startX || y != startY || dx != 1);
  return line;
}

double side(Point a, Point b, Point c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

/// `simplify` needs a line with two ends, so the ring is split at two points that lie far from each other.
std::vector<Point> simplifyRing(std::vector<Point>& ring, double tolerance) {
  const auto farthest = [&](Point from) {
    const auto distance = [from](Point p) { return std::hypot(p.x - from.x, p.y - from.y); };
    return std::ranges::max_element(ring, {}, distance) - ring.begin();
  };
  std::rotate(ring.begin(), ring.begin() + farthest(ring.front()), ring.end());
  const auto half = farthest(ring.front());
  std::vector<Point> second(ring.begin() + half, ring.end());
  second.push_back(ring.front());
  auto result = simplify({ring.begin(), ring.begin() + half + 1}, tolerance);
  const auto rest = simplify(second, tolerance);
  result.insert(result.end(), rest.begin() + 1, rest.end() - 1);
  return result;
}

std::vector<Point> smooth(std::vector<Point> ring, double deviation) {
  for (; deviation > 0.25; deviation /= 2)
    if (auto simple = simplifyRing(ring, deviation); simple.size() > 2 && !crossesItself(simple, Touching::counts))
      return simple;
  return ring;
}

}  // namespace outline

bool crossesItself(std::span<const Point> ring, Touching touching) {
  const auto straddles = [touching](Point a, Point b, Point p, Point q) {
    const double sides = outline::side(a, b, p) * outline::side(a, b, q);
    return sides < 0 || (sides == 0 && touching == Touching::counts);
  };
  const size_t count = ring.size();
  for (size_t i = 0; i < count; ++i)
    for (size_t k = i + 2; k < count; ++k) {
      if (i == 0 && k + 1 == count) continue;  // the last edge is the first one's neighbour
      const Point a = ring[i], b = ring[i + 1], c = ring[k], d = ring[(k + 1) % count];
      if (std::max(a.x, b.x) < std::min(c.x, d.x) || std::max(c.x, d.x) < std::min(a.x, b.x) ||
          std::max(a.y, b.y) < std::min(c.y, d.y) || std::max(c.y, d.y) < std::min(a.y, b.y))
        continue;
      if (straddles(a, b, c, d) && straddles(c, d, a, b)) return true;
    }
  return false;
}

Outlines traceOutlines(const Picture& picture, double deviation) {
  outline::Area area{picture};
  Outlines outlines;
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0; x < picture.width; ++x)
      if (area.has(x, y) && !area.has(x, y - 1) && !area.walked[area.index(x, y)])
        outlines.push_back(outline::smooth(outline::walk(area, x, y), deviation));
  return outlines;
}

std::vector<Point> simplify(std::span<const Point> line, double tolerance) {
  std::vector<bool> kept(line.size());
  std::vector<std::pair<size_t, size_t>> open;
  if (!line.empty()) {
    kept.front() = kept.back() = true;
    open.push_back({0, line.size() - 1});
  }
  while (!open.empty()) {
    const auto [from, to] = open.back();
    open.pop_back();
    const Point a = line[from], along = line[to] - a;
    const double length = along.x * along.x + along.y * along.y;
    double most = tolerance * tolerance;
    size_t split = 0;
    for (size_t i = from + 1; i < to; ++i) {
      const Point p = line[i] - a;
      const double t = length > 0 ? std::clamp((p.x * along.x + p.y * along.y) / length, 0.0, 1.0) : 0;
      const Point off = p - along * t;
      const double distance = off.x * off.x + off.y * off.y;
      if (distance > most) {
        most = distance;
        split = i;
      }
    }
    if (!split) continue;
    kept[split] = true;
    open.push_back({from, split});
    open.push_back({split, to});
  }
  std::vector<Point> result;
  for (size_t i = 0; i < line.size(); ++i)
    if (kept[i]) result.push_back(line[i]);
  return result;
}

}  // namespace engine
