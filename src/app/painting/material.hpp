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

/// How a texture lies on a sheet: just large enough to cover it, the same but never smaller than its own size, or tiled
/// at its own size.
enum class TextureScale { zoomEven, clamp, repeat };

/// A rectangular sheet of paper. `offset` shifts its pattern to the right and down, in units.
class Material : public engine::Rectangle {
 public:
  Material(const std::string& textureFile, double width, double height, TextureScale = TextureScale::zoomEven,
           engine::Point offset = {});
};

}  // namespace app
