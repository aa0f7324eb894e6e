#pragma once
// The edges of what is opaque in a picture, as polygons.

#include <span>
#include <vector>

#include "engine/core/geometry.hpp"
#include "engine/graphics/picture.hpp"

namespace engine {

using Outlines = std::vector<std::vector<Point>>;

/// Returns a polygon around every area with an alpha of at least one half, and around every hole in it, in pixels from
/// the top left. None repeats its first point or crosses itself, and each stays within `deviation` pixels of the edge.
Outlines traceOutlines(const Picture&, double deviation);

/// Leaves out the points of a line that lie within `tolerance` of what remains (Douglas and Peucker). Both ends stay.
std::vector<Point> simplify(std::span<const Point> line, double tolerance);

/// Whether edges that meet without passing through each other are taken to cross.
enum class Touching { counts, allowed };
/// Tells whether two edges of a closed line cross. The line closes by itself: don't repeat its first point.
bool crossesItself(std::span<const Point> ring, Touching);

}  // namespace engine
