#pragma once
// A simple polygon, whose edges do not cross. A bad outline does not throw, so ask `isLegal()` before anything else.

#include <cstdint>
#include <optional>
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
  /// Returns the centre of the area, or the origin if the polygon is not legal.
  engine::Point centroid() const { return centroid_; }
  engine::Bounds bbox() const;
  bool contains(engine::Point) const;
  bool isConvex() const;

  void move(double dx, double dy);
  // These turn and scale it about a point, or about its centroid. The angle is in degrees clockwise.
  void rotate(double degrees, std::optional<engine::Point> about = {});
  void scale(double factor, std::optional<engine::Point> about = {});

  /// Returns all t for which `from + direction * t` lies on an edge. Those behind `from` are negative.
  std::vector<double> intersectionsWithRay(engine::Point from, engine::Point direction) const;
  /// Returns the least of them, or nothing if the line misses the polygon.
  std::optional<double> intersectsRay(engine::Point from, engine::Point direction) const;

  /// Returns three indices into `vertices()` for each triangle. The list is empty if the polygon is not legal, or if
  /// its outline touches itself in a way that leaves no ear to cut.
  [[nodiscard]] std::vector<std::uint32_t> triangulate() const;
  /// Returns this polygon and a neighbour as one, or nothing if they have no edge in common.
  std::optional<Polygon> mergedWith(const Polygon& neighbour) const;
  /// Returns convex polygons that cover this one without overlapping: few of them, though not always the fewest.
  std::vector<Polygon> splitConvex() const;

 private:
  /// Works out area and centroid.
  void measure();

  std::vector<engine::Point> vertices_;
  double area_ = 0;
  engine::Point centroid_;
};

/// Returns the corners of the smallest convex polygon around some points, clockwise on the screen. Returns none for
/// fewer than three points.
std::vector<engine::Point> jarvis(std::span<const engine::Point>);

}  // namespace lib
