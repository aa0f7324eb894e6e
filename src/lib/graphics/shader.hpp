#pragma once
// Shader effects for shapes. Those in `filters` take one paint, those in `composites` two. Each is compiled at its
// first use.
//
//   shader::apply(*curtain, shader::filters::hole, {{"radius", 0.5}});
//
// Where a comment speaks of the picture, a shape with a plain colour counts as a white one. Lengths are fractions of
// the shape's size unless they are in texels.

#include <initializer_list>
#include <memory>
#include <utility>
#include <vector>

#include "engine/display/shapes.hpp"

namespace lib::shader {

namespace filters {

// What the app shows.

/// Draws a white disc that fills the shape. `softness` is the width of its fading rim.
inline constexpr const char* circle = "filter.custom.circle";
/// Cuts a disc out of the picture's middle. At a `radius` of 1 nothing is left, and below 0 everything is.
inline constexpr const char* hole = "filter.custom.hole";
/// Draws the picture's shadow, black and blurred along the direction (`widthOffset`, `heightOffset`) in texels. `grey`
/// is its opacity.
inline constexpr const char* fast_blur = "filter.custom.fast_blur";
/// Draws the picture's form in cream paper, with the same shadow behind it. `picture` is how much of the picture itself
/// shines through: 0 for none, 1 for all.
inline constexpr const char* tracing_paper = "filter.custom.tracing_paper";
/// Draws the picture with an outline, `outlineWidth` texels wide, whose colour changes every second.
inline constexpr const char* outline = "filter.custom.outline";
/// Draws the picture's silhouette in a translucent colour that changes every second.
inline constexpr const char* time_dependent_color = "filter.custom.time_dependent_color";
/// Draws water where the picture's alpha is above a half, with a lighter rim. So soft dots flow into one surface.
inline constexpr const char* liquid = "filter.custom.liquid";

// Blurs and shadows.

inline constexpr const char* blur = "filter.custom.blur";
/// Draws a faint glow of shade around the picture.
inline constexpr const char* dropshadow = "filter.custom.dropshadow";
/// Draws a translucent dark copy behind the picture, eight texels to the right and down.
inline constexpr const char* shadow = "filter.custom.shadow";
/// Does the same as `shadow`.
inline constexpr const char* test = "filter.custom.test";

// Colours.

/// Draws the silhouette in the colour `r`, `g`, `b`, `a`.
inline constexpr const char* color = "filter.custom.color";
/// Draws the silhouette in white, which the shape's own colour tints.
inline constexpr const char* tint = "filter.custom.tint";
/// Makes one green clear: (101, 164, 60) of 255.
inline constexpr const char* color_ignore = "filter.custom.color_ignore";

// Sizes.

/// Draws the whole picture into the left 5/8 and the upper 15/16 of the shape.
inline constexpr const char* clamp_to_border = "filter.custom.clamp_to_border";
/// Shrinks the picture towards the top left corner, to 1 / (1 + `scale_x`) and 1 / (1 + `scale_y`) of its size.
inline constexpr const char* resize_bi_linear = "filter.custom.resize_bi_linear";
/// Mixes nine copies of the picture, from twice its size to two fifths.
inline constexpr const char* resize_bell = "filter.custom.resize_bell";

// These move with the time. The last five draw something of their own, in place of the picture.

/// Mirrors the picture in rippling water. The water begins at `waterLevel`, measured from the top. Above the middle it
/// lies over the mirrored scene.
inline constexpr const char* reflection = "filter.custom.reflection";
/// Draws a glowing ring whose hue turns.
inline constexpr const char* dynamic_neon_circle = "filter.custom.dynamic_neon_circle";
/// Draws a red, a green and a blue disc that circle each other.
inline constexpr const char* loading1 = "filter.custom.loading1";
/// Draws a grainy disc that fades towards the bottom, in the colour `color_r`, `color_g`, `color_b`, `color_alpha`.
inline constexpr const char* crunchy_gradient = "filter.custom.crunchy_gradient";
/// Draws falling snow. It takes long on large shapes: every pixel asks after 115 flakes.
inline constexpr const char* snow = "filter.custom.snow";
/// Draws two layers of light snow, at a fraction of the cost.
inline constexpr const char* snow1 = "filter.custom.snow1";

}  // namespace filters

namespace composites {

/// Draws the second picture in the form of the first. It repeats `scaleX` and `scaleY` times across the shape.
inline constexpr const char* texture_ignore = "composite.custom.texture_ignore";
/// Draws the first picture, erased where the second is opaque. The second repeats as above.
inline constexpr const char* eraser = "composite.custom.eraser";
/// Draws the second picture's colours with the first one's alpha.
inline constexpr const char* alpha_mask = "composite.custom.alpha_mask";
/// Draws the first picture left of `textureMix` and the second one right of it, with a soft edge between them.
inline constexpr const char* dual_texture_wipe = "composite.custom.dual_texture_wipe";
/// Multiplies the two pictures, with a dark glow around the first.
inline constexpr const char* test = "composite.custom.test";

}  // namespace composites

/// Sets an effect on a shape, with some of its parameters. The others get their initial values.
void apply(engine::Shape&, const char* effect, std::initializer_list<std::pair<const char*, double>> parameters);

/// Adds a soft white disc to a group. `softness` is that of the effect `circle`.
std::shared_ptr<engine::Rectangle> newCircle(engine::Group& parent, double x, double y, double radius,
                                             double softness = 0.05);

/// Returns all these effects. The `App` registers them once.
std::vector<engine::EffectDefinition> definitions();
/// Returns a further effect that is not registered: the picture with a green light along its edges.
engine::EffectDefinition aura();

}  // namespace lib::shader
