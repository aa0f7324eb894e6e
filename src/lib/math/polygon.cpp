#include "lib/math/polygon.hpp"

#include <algorithm>
#include <numeric>

#include "engine/graphics/outline.hpp"
#include "lib/math/geometry.hpp"

namespace lib {

using engine::Point;

Polygon::Polygon(std::span<const Point> outline) {
  const size_t given = outline.size();
  const auto at = [&](size_t i) { return outline[i % given]; };
  for (size_t i = 0; i < given; ++i) {  // the outline's last corner comes first
    const Point before = at(i + given - 2), corner = at(i + given - 1), after = at(i + given);
    if (det(corner - before, after - before) != 0) vertices_.push_back(corner);
  }
  const size_t count = vertices_.size();
  if (count < 3) return;

  // The leftmost corner is convex, so the turn there tells the direction of the whole outline.
  const size_t leftmost = std::ranges::min_element(vertices_, {}, &Point::x) - vertices_.begin();
  const Point before = vertices_[(leftmost + count - 1) % count];
  if (det(vertices_[leftmost] - before, vertices_[(leftmost + 1) % count] - before) < 0)
    std::ranges::reverse(vertices_);
  if (engine::crossesItself(vertices_, engine::Touching::allowed)) return;
  for (size_t i = 0; i < count; ++i) area_ += det(vertices_[i], vertices_[(i + 1) % count]) / 2;
}

bool Polygon::contains(Point point) const {
  bool inside = false;
  for (size_t i = 0, before = vertices_.size() - 1; i < vertices_.size(); before = i++) {
    const Point p = vertices_[before], q = vertices_[i];
    if ((p.y >= point.y) != (q.y >= point.y) && point.x - p.x < (point.y - p.y) * (q.x - p.x) / (q.y - p.y))
      inside = !inside;
  }
  return inside;
}

/// Works by ear clipping: it repeatedly cuts off a convex corner whose triangle contains no reflex corner.
std::vector<std::uint32_t> Polygon::triangulate() const {
  if (!isLegal()) return {};
  std::vector<std::uint32_t> ring(vertices_.size()), triangles;
  std::iota(ring.begin(), ring.end(), 0);
  const auto turn = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    return det(vertices_[b] - vertices_[a], vertices_[c] - vertices_[a]);
  };
  std::vector<std::uint32_t> reflex;
  for (size_t i = 0, count = ring.size(); i < count; ++i)
    if (turn(ring[(i + count - 1) % count], ring[i], ring[(i + 1) % count]) < 0) reflex.push_back(ring[i]);

  size_t next = 0, skipped = 0;
  while (ring.size() > 2) {
    const size_t count = ring.size();
    const std::uint32_t p = ring[(next + count - 1) % count], q = ring[next % count], r = ring[(next + 1) % count];
    const auto inEar = [&](std::uint32_t i) {
      return i != p && i != q && i != r && turn(p, q, i) >= 0 && turn(q, r, i) >= 0 && turn(r, p, i) >= 0;
    };
    if (turn(p, q, r) >= 0 && std::ranges::none_of(reflex, inEar)) {
      triangles.insert(triangles.end(), {p, q, r});
      ring.erase(ring.begin() + next % count);
      std::erase(reflex, q);
      next %= count;
      skipped = 0;
    } else {
      if (++skipped > count) return {};
      next = (next + 1) % count;
    }
  }
  return triangles;
}

}  // namespace lib
