#pragma once
// Paper as a fill: at its own size, again and again from the top left of an area. `textureFile` is a picture below
// "assets/images/textures"; the plain paper takes the place of a missing one.

#include <string>

#include "engine/display/shapes.hpp"

namespace app {

/// `width` and `height`: what the shape's texture coordinates from 0 to 1 span, in units.
void setMaterial(engine::Shape&, const std::string& textureFile, double width, double height);

/// The paper in the form of a picture that spans the same area.
void setMaskedMaterial(engine::Shape&, const engine::TextureRef& form, const std::string& textureFile, double width,
                       double height);

}  // namespace app
