#pragma once
// Fills shapes with paper, tiled at one pixel to a unit. `textureFile` is the path of a picture among the assets; the
// plain paper takes the place of a missing one.

#include <string>

#include "engine/display/shapes.hpp"

namespace app {

/// Fills the shape's box with this part of an endless sheet, so that a piece keeps the pattern that it was cut from.
void setMaterial(engine::Shape&, const std::string& textureFile, const engine::Bounds& ofSheet);

/// Fills the shape with paper wherever the picture `form` is opaque. `width` and `height` are the shape's size, and the
/// tiles begin at its top left corner.
void setMaskedMaterial(engine::Shape&, const engine::TextureRef& form, const std::string& textureFile, double width,
                       double height);

}  // namespace app
