#pragma once
// A simple polygon, whose edges do not cross. A bad outline does not throw, so ask `isLegal()` before anything else.

#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/geometry.hpp"

namespace lib {

class Polygon {
 public:
  /// Drops the corners that lie on one line with both their neighbours, and orders the rest clockwise on the screen.
  /// The outline is closed implicitly, so don't repeat its first point.
  explicit Polygon(std::span<const engine::Point> outline);

  /// Tells whether it has at least three corners and no edges that cross.
  bool isLegal() const { return area_ > 0; }
  const std::vector<engine::Point>& vertices() const { return vertices_; }
  /// Returns 0 if the polygon is not legal.
  double area() const { return area_; }
  bool contains(engine::Point) const;

  /// Returns three indices into `vertices()` for each triangle. The list is empty if the polygon is not legal, or if
  /// its outline touches itself in a way that leaves no ear to cut.
  [[nodiscard]] std::vector<std::uint32_t> triangulate() const;

 private:
  std::vector<engine::Point> vertices_;
  double area_ = 0;
};

}  // namespace lib
