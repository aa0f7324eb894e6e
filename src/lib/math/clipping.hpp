#pragma once
// Polygons with holes, as lists of closed rings: what they have in common, and how they grow and shrink.
//
//   const Rings frame = boolean(Offset({square}).margin(10), {square}, BooleanOperation::difference);

#include <string_view>
#include <vector>

#include "engine/core/geometry.hpp"

namespace lib {

/// The corners of a polygon or of a line. A ring ends with its first point, and a line does not.
using Ring = std::vector<engine::Point>;
using Rings = std::vector<Ring>;

enum class BooleanOperation { intersection, union_, difference, xor_ };
/// Returns the rings around the result, which may be none. The given rings may come in any order and direction: a point
/// is inside if an odd number of them is around it.
Rings boolean(const Rings& subject, const Rings& clipping, BooleanOperation);

/// Returns the doubled area, which is positive if the ring runs clockwise on the screen.
double signedArea(const Ring&);
/// Reverses rings so that holes run clockwise on the screen and the others counterclockwise.
void orientRings(Rings&);
/// Appends the first point unless the ring ends with it.
void ensureLastPoint(Ring&);

/// Makes polygons and lines wider or narrower, with round corners.
class Offset {
 public:
  /// Takes the rings of a polygon, or lines, or a single point. Corners are rounded by arcs of so many sides; an even
  /// number loses one. Throws if there is nothing, or if two neighbouring points are equal.
  explicit Offset(Rings, int arcSegments = 5);

  // These return closed rings, as `orientRings` directs them. At a distance of 0 they return what was given.

  /// Grows by a positive distance, and shrinks by a negative one.
  Rings offset(double distance) const { return distance < 0 ? padding(-distance) : margin(distance); }
  /// Grows a polygon, and makes a line or a point as wide as twice the distance.
  Rings margin(double distance) const;
  /// Shrinks a polygon, which may fall into pieces or vanish. A line or a point is returned as it is.
  Rings padding(double distance) const;
  /// Returns a band around all lines and edges, whose width is twice the distance.
  Rings offsetLine(double distance) const;

 private:
  void createArc(Ring&, engine::Point centre, engine::Point from, engine::Point to) const;
  Ring offsetPoint(engine::Point, double distance) const;

  Rings shape_;
  int arcSegments_;
};

/// Converts a distance on a map into degrees of latitude. `units` are "miles", "feet", "kilometers", "metres" or
/// "meters"; a value in any other unit stays as it is.
double degreesToUnits(double value, std::string_view units);

}  // namespace lib
