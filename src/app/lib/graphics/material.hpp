#pragma once
// Paper as a fill: at its own size, again and again. `textureFile` is a picture below "assets/images/textures"; the
// plain paper takes the place of a missing one.

#include <string>

#include "engine/display/shapes.hpp"

namespace app {

/// The shape's box shows this part of an endless sheet, in units; so a piece keeps the pattern that it was cut from.
void setMaterial(engine::Shape&, const std::string& textureFile, const engine::Bounds& ofSheet);

/// The paper in the form of a picture of that size, from its top left.
void setMaskedMaterial(engine::Shape&, const engine::TextureRef& form, const std::string& textureFile, double width,
                       double height);

}  // namespace app
