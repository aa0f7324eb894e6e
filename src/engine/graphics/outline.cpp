#include "engine/graphics/outline.hpp"

#include <algorithm>
#include <utility>

namespace engine {
namespace outline {

/// The opaque pixels of a picture, and which of them hang together side by side.
struct Area {
  explicit Area(const Picture& picture) : width(picture.width), height(picture.height), labels(size_t(width) * height) {
    for (size_t i = 0; i < labels.size(); ++i) labels[i] = picture.pixels[i * 4 + 3] >= 128 ? unseen : 0;
    int label = 0;
    size_t most = 0;
    for (size_t i = 0; i < labels.size(); ++i)
      if (labels[i] == unseen)
        if (const size_t size = fill(i, ++label); size > most) most = size, largest = label, first = i;
  }

  size_t fill(size_t start, int label) {
    size_t size = 0;
    std::vector<size_t> open{start};
    labels[start] = label;
    const auto visit = [&](size_t i) {
      if (labels[i] == unseen) labels[i] = label, open.push_back(i);
    };
    for (; !open.empty(); ++size) {
      const size_t i = open.back();
      open.pop_back();
      const size_t x = i % width, y = i / width;
      if (x > 0) visit(i - 1);
      if (x + 1 < size_t(width)) visit(i + 1);
      if (y > 0) visit(i - width);
      if (y + 1 < size_t(height)) visit(i + width);
    }
    return size;
  }

  bool has(int x, int y) const {
    return x >= 0 && y >= 0 && x < width && y < height && labels[size_t(y) * width + x] == largest;
  }

  static constexpr int unseen = -1;
  int width, height, largest = 0;
  size_t first = 0;  // its topmost pixel, the leftmost of those
  std::vector<int> labels;
};

/// Walks along the pixels' sides, the area on the right hand, and notes the middle of each side: so the line never
/// meets itself, not even where two pixels touch at a corner.
std::vector<Point> walk(const Area& area) {
  std::vector<Point> line;
  const int startX = static_cast<int>(area.first % area.width), startY = static_cast<int>(area.first / area.width);
  int x = startX, y = startY, dx = 1, dy = 0;
  do {
    line.push_back({x + dx / 2.0, y + dy / 2.0});
    x += dx, y += dy;
    // The pixels ahead, on the right and on the left: a corner belongs to the pixel whose centre lies at its diagonal.
    const auto ahead = [&](int sx, int sy) { return area.has(x + (dx + sx - 1) / 2, y + (dy + sy - 1) / 2); };
    const int rightX = -dy, rightY = dx;
    if (!ahead(rightX, rightY))
      dx = rightX, dy = rightY;
    else if (ahead(-rightX, -rightY))
      dx = std::exchange(dy, -dx);
  } while (x != startX || y != startY || dx != 1);
  return line;
}

double side(Point a, Point b, Point c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

bool crossesItself(const std::vector<Point>& ring) {
  const size_t count = ring.size();
  for (size_t i = 0; i < count; ++i)
    for (size_t k = i + 2; k < count; ++k) {
      const Point a = ring[i], b = ring[i + 1], c = ring[k], d = ring[(k + 1) % count];
      if (i == 0 && k + 1 == count) continue;
      if (std::max(a.x, b.x) < std::min(c.x, d.x) || std::max(c.x, d.x) < std::min(a.x, b.x) ||
          std::max(a.y, b.y) < std::min(c.y, d.y) || std::max(c.y, d.y) < std::min(a.y, b.y))
        continue;
      if (side(a, b, c) * side(a, b, d) <= 0 && side(c, d, a) * side(c, d, b) <= 0) return true;
    }
  return false;
}

/// A ring has no ends to hold on to: it is halved at the two points farthest from each other, or nearly so.
std::vector<Point> simplifyRing(std::vector<Point>& ring, double tolerance) {
  const auto farthest = [&](Point from) {
    const auto distance = [from](Point p) { return std::hypot(p.x - from.x, p.y - from.y); };
    return std::ranges::max_element(ring, {}, distance) - ring.begin();
  };
  std::rotate(ring.begin(), ring.begin() + farthest(ring.front()), ring.end());
  const auto half = farthest(ring.front());
  std::vector<Point> second(ring.begin() + half, ring.end());
  second.push_back(ring.front());
  auto answer = simplify({ring.begin(), ring.begin() + half + 1}, tolerance);
  const auto rest = simplify(second, tolerance);
  answer.insert(answer.end(), rest.begin() + 1, rest.end() - 1);
  return answer;
}

}  // namespace outline

std::vector<Point> traceOutline(const Picture& picture, double deviation) {
  const outline::Area area(picture);
  if (!area.largest) return {};
  auto ring = outline::walk(area);
  for (; deviation > 0.25; deviation /= 2)
    if (auto simple = outline::simplifyRing(ring, deviation); simple.size() > 2 && !outline::crossesItself(simple))
      return simple;
  return ring;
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
      if (const double distance = off.x * off.x + off.y * off.y; distance > most) most = distance, split = i;
    }
    if (!split) continue;
    kept[split] = true;
    open.push_back({from, split});
    open.push_back({split, to});
  }
  std::vector<Point> answer;
  for (size_t i = 0; i < line.size(); ++i)
    if (kept[i]) answer.push_back(line[i]);
  return answer;
}

}  // namespace engine
