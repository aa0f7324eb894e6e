/*
 * Combines polygons in whole-number coordinates and builds offsets from such combinations.
 * `Offset` lays a capsule with round ends around each edge and unites the capsules into a band;
 * growing adds that band to the polygon, and shrinking cuts it away. Rings are closed again after
 * a combination, and `orientRings` then sets their directions by how they are nested.
 */
#include "lib/math/clipping.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <polyclipping/clipper.hpp>

#include "engine/core/calls.hpp"
#include "lib/math/geometry.hpp"
#include "lib/math/polygon.hpp"

namespace lib {

using engine::Point;

namespace clipping {

constexpr double scale = 1 << 20;  // the library counts in whole numbers

ClipperLib::Paths toPaths(const Rings& rings) {
  ClipperLib::Paths paths;
  for (const Ring& ring : rings) {
    auto& path = paths.emplace_back();
    // Rounds to steps of 1/1048576, so points that are closer than that may become equal.
    for (const Point point : ring) path.emplace_back(std::llround(point.x * scale), std::llround(point.y * scale));
  }
  return paths;
}

/// Like `boolean`, with a rule that tells what is inside the rings of `clipping`.
Rings execute(const Rings& subject, const Rings& clipping, ClipperLib::ClipType operation,
              ClipperLib::PolyFillType fill) {
  ClipperLib::Clipper clipper;
  clipper.AddPaths(toPaths(subject), ClipperLib::ptSubject, true);
  clipper.AddPaths(toPaths(clipping), ClipperLib::ptClip, true);
  ClipperLib::Paths paths;
  clipper.Execute(operation, paths, ClipperLib::pftEvenOdd, fill);
  Rings result;
  for (const auto& path : paths) {
    Ring& ring = result.emplace_back();
    for (const auto& point : path) ring.push_back({point.X / scale, point.Y / scale});
    // The library leaves out the repeated first point, which a `Ring` needs.
    ensureLastPoint(ring);
  }
  return result;
}

Rings closedOnes(Rings rings) {
  // The smallest closed ring is a triangle with its first point repeated, which makes four.
  std::erase_if(rings, [](const Ring& ring) { return ring.size() < 4 || ring.front() != ring.back(); });
  return rings;
}

}  // namespace clipping

Rings boolean(const Rings& subject, const Rings& clipping, BooleanOperation operation) {
  // The order must match that of `BooleanOperation`, whose value is the index.
  constexpr ClipperLib::ClipType types[] = {ClipperLib::ctIntersection, ClipperLib::ctUnion, ClipperLib::ctDifference,
                                            ClipperLib::ctXor};
  return clipping::execute(subject, clipping, types[static_cast<int>(operation)], ClipperLib::pftEvenOdd);
}

double signedArea(const Ring& ring) {
  double area = 0;
  for (size_t i = 0; i < ring.size(); ++i) area += det(ring[i], ring[(i + 1) % ring.size()]);
  return area;
}

void orientRings(Rings& rings) {
  for (size_t i = 0; i < rings.size(); ++i) {
    const auto isAround = [&](const Ring& other) {
      // The closing point is left out, as `Polygon` would find no turn at either copy and drop
      // both. Testing one point of a ring is enough only while the rings do not cross.
      return &other != &rings[i] && Polygon(std::span(other).first(other.size() - 1)).contains(rings[i].front());
    };
    const bool isHole = std::ranges::count_if(rings, isAround) % 2;
    if (isHole != (signedArea(rings[i]) > 0)) std::ranges::reverse(rings[i]);
  }
}

void ensureLastPoint(Ring& ring) {
  if (!ring.empty() && ring.front() != ring.back()) ring.push_back(ring.front());
}

Offset::Offset(Rings shape, int arcSegments)
    : shape_(std::move(shape)), arcSegments_(std::max(1, arcSegments - (arcSegments % 2 == 0))) {
  // Empty rings go first, so that a shape made only of them counts as empty and `offsetLine` finds
  // a point in each ring.
  std::erase_if(shape_, [](const Ring& ring) { return ring.empty(); });
  if (shape_.empty()) throw engine::Error("JS Error: Offset requires at least one coodinate to work with");
  // Equal neighbours would make `offsetSegment` divide by a length of 0.
  for (const Ring& ring : shape_)
    if (std::ranges::adjacent_find(ring) != ring.end()) throw engine::Error("JS Error: Vertices overlap");
}

Rings Offset::margin(double distance) const {
  if (distance == 0) return shape_;
  const Rings polygon = clipping::closedOnes(shape_), band = offsetLine(distance);
  if (polygon.empty()) return band;
  auto grown = boolean(polygon, band, BooleanOperation::union_);
  orientRings(grown);
  return grown;
}

Rings Offset::padding(double distance) const {
  const Rings polygon = clipping::closedOnes(shape_);
  if (distance == 0 || polygon.empty()) return shape_;
  // The band also surrounds open lines in the shape, so they cut into the polygon too. A square
  // with sides of 100 keeps sides of 80 at a distance of 10.
  auto shrunk = boolean(polygon, offsetLine(distance), BooleanOperation::difference);
  orientRings(shrunk);
  return shrunk;
}

Rings Offset::offsetLine(double distance) const {
  if (distance < 0) throw engine::Error("JS Error: Cannot apply negative margin to the line");
  if (distance == 0) return shape_;
  Rings capsules;
  for (const Ring& line : shape_) {
    if (line.size() == 1) capsules.push_back(offsetPoint(line.front(), distance));
    for (size_t i = 0; i + 1 < line.size(); ++i) {
      const auto right = offsetSegment(line[i], line[i + 1], distance);
      const auto left = offsetSegment(line[i], line[i + 1], -distance);
      Ring& capsule = capsules.emplace_back();
      createArc(capsule, line[i], left.first, right.first);
      createArc(capsule, line[i + 1], right.second, left.second);
      ensureLastPoint(capsule);
    }
  }
  if (capsules.size() == 1) return capsules;
  // Capsules overlap at common corners. All of them run counterclockwise, so the nonzero rule
  // keeps the overlaps filled, where even-odd would make holes.
  auto band = clipping::execute({}, capsules, ClipperLib::ctUnion, ClipperLib::pftNonZero);
  orientRings(band);
  return band;
}

/// Appends half a circle from one point to the opposite one, counterclockwise on the screen.
void Offset::createArc(Ring& ring, Point centre, Point from, Point to) const {
  ring.push_back(from);
  // With 5 sides these points lie at 36, 72, 108 and 144 degrees. Both ends are taken as given,
  // without rounding from a rotation.
  for (int i = 1; i < arcSegments_; ++i) ring.push_back(rotateAboutPoint(from, centre, -180.0 * i / arcSegments_));
  ring.push_back(to);
}

Ring Offset::offsetPoint(Point centre, double distance) const {
  const int corners = 2 * arcSegments_ + 1;
  Ring circle;
  // Counts down to run counterclockwise. The remainder gives the first and last points the same
  // angle, so the ring closes exactly: 12 points for 5 arc sides.
  for (int i = corners; i >= 0; --i)
    circle.push_back(rotateAboutPoint(centre + Point{distance, 0}, centre, 360.0 * (i % corners) / corners));
  return circle;
}

double degreesToUnits(double value, std::string_view units) {
  constexpr std::pair<std::string_view, double> perDegree[] = {
      {"miles", 69.047}, {"feet", 364568}, {"kilometers", 111.12}, {"metres", 111120}, {"meters", 111120}};
  // For example, 222.24 kilometers give 2.
  const auto found = std::ranges::find(perDegree, units, &std::pair<std::string_view, double>::first);
  return found == std::end(perDegree) ? value : value / found->second;
}

}  // namespace lib
