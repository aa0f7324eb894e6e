#pragma once
// Where a picture is opaque and where it is clear. The renderer uses this to spare blending and smoothing.

#include <optional>

#include "engine/core/geometry.hpp"
#include "engine/graphics/picture.hpp"

namespace engine {

struct Coverage {
  /// Every pixel is opaque.
  bool opaque = false;
  /// The outermost pixels are all clear, so the picture has smooth edges at any angle.
  bool clearEdge = false;
  /// The largest opaque box of a picture that is not opaque all over, in texture coordinates from 0 to 1. It is missing
  /// when it would be too small to be worth a draw call.
  std::optional<Bounds> core = {};
};

Coverage coverageOf(const Picture&);

}  // namespace engine
