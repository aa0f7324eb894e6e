#pragma once
// The edge of a blob of pixels. For the outlines of pictures use `engine::traceOutlines`, which finds all of them and
// smooths them.

#include <vector>

#include "engine/core/geometry.hpp"

namespace lib {

/// Takes the solid pixels of a mask row by row from the top, and returns the edge of the first blob that it meets:
/// corners of pixels, counted from the mask's top left, one pixel from each other. They run counterclockwise, and the
/// last is the blob's first corner. Returns none if no pixel is solid.
std::vector<engine::Point> getBlobOutlinePoints(const std::vector<bool>& mask, int width);

}  // namespace lib
