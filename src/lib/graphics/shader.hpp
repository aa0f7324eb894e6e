#pragma once
// The app's own effects, by the names that `Shape::setEffect` takes:
//
//   curtain->setEffect(shader::hole);
//   curtain->setEffectParameter("radius", 0.5);

namespace engine {
class Effects;
}

namespace lib::shader {

/// A white disc in the texture's square. `softness`: how wide its rim is, as a share of the square.
inline constexpr const char* circle = "filter.custom.circle";
/// The picture without a disc in its middle: with `radius` 1 nothing is left, below 0 all of it.
inline constexpr const char* hole = "filter.custom.hole";
/// The black, soft shadow of a picture: `widthOffset` and `heightOffset` in texels, `grey` its strength.
inline constexpr const char* fast_blur = "filter.custom.fast_blur";
/// The picture with its edges in a colour that changes every second. `outlineWidth` in texels.
inline constexpr const char* outline = "filter.custom.outline";
/// The picture's shape in that colour.
inline constexpr const char* time_dependent_color = "filter.custom.time_dependent_color";

/// The second paint in the shape of the first; `scaleX` and `scaleY` copies of it.
inline constexpr const char* texture_ignore = "composite.custom.texture_ignore";
/// The first paint where the second is not.
inline constexpr const char* eraser = "composite.custom.eraser";

/// Makes them known. Once for each run.
void define(engine::Effects&);

}  // namespace lib::shader
