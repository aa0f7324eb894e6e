#pragma once
// A simple polygon. Bad outlines are no failure: ask `isLegal()` before anything else.

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/geometry.hpp"

namespace lib {

class Polygon {
 public:
  /// Corners on one line with both their neighbours are dropped, the others come in one direction, clockwise on the
  /// screen. The outline closes by itself: don't repeat its first point.
  explicit Polygon(std::span<const engine::Point> outline);

  /// At least three corners, and no two edges that cross.
  bool isLegal() const { return area_ > 0; }
  const std::vector<engine::Point>& vertices() const { return vertices_; }
  /// 0 unless legal.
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
