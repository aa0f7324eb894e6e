#pragma once
// The edge of what is opaque in a picture, as a polygon.

#include <span>
#include <vector>

#include "engine/core/geometry.hpp"
#include "engine/graphics/picture.hpp"

namespace engine {

/// Around the largest connected area with an alpha of at least one half, in pixels from the top left, clockwise on the
/// screen. It closes by itself, never crosses itself and stays within `deviation` of the edge. Empty when there is no
/// such area.
std::vector<Point> traceOutline(const Picture&, double deviation);

/// Leaves out the points of a line that lie within `tolerance` of what remains (Douglas and Peucker). Both ends stay.
std::vector<Point> simplify(std::span<const Point> line, double tolerance);

}  // namespace engine
