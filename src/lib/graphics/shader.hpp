#pragma once
// The app's shader effects, by the names that `Shape::setEffect` takes.
//
//   curtain->setEffect(shader::hole);
//   curtain->setEffectParameter("radius", 0.5);

#include <memory>

#include "engine/display/shapes.hpp"

namespace lib::shader {

/// Draws a white disc that fills the shape. `softness` is the width of its fading rim, as a fraction of the shape's
/// size.
inline constexpr const char* circle = "filter.custom.circle";
/// Cuts a disc out of the picture's middle. `radius` is a fraction of the shape's size: at 1 nothing is left, and below
/// 0 everything is.
inline constexpr const char* hole = "filter.custom.hole";
/// Draws the picture's shadow, black and blurred along the direction (`widthOffset`, `heightOffset`) in texels. `grey`
/// is its opacity.
inline constexpr const char* fast_blur = "filter.custom.fast_blur";
/// Draws the picture with an outline, `outlineWidth` texels wide, whose colour changes every second.
inline constexpr const char* outline = "filter.custom.outline";
/// Draws the picture's silhouette in a translucent colour that changes every second.
inline constexpr const char* time_dependent_color = "filter.custom.time_dependent_color";

// These combine two textures. `scaleX` and `scaleY` tell how often the second one repeats across the shape.

/// Draws the second texture, masked by the alpha of the first.
inline constexpr const char* texture_ignore = "composite.custom.texture_ignore";
/// Draws the first texture, erased where the second is opaque.
inline constexpr const char* eraser = "composite.custom.eraser";

/// Adds a soft white disc to a group. `softness` is that of the effect `circle`.
std::shared_ptr<engine::Rectangle> newCircle(engine::Group& parent, double x, double y, double radius,
                                             double softness = 0.05);

/// Registers all these effects. The `App` calls it once.
void define(engine::Effects&);

}  // namespace lib::shader
