#pragma once
// Fitting things into boxes: zoomObject(*thumbnail, {300, 300}, Fit::clamp);

#include "engine/display/object.hpp"

namespace lib {

enum class Fit {
  letterBox,      // as large as lies inside
  zoomEven,       // as small as covers the box
  zoomStretch,    // each side by itself
  clamp,          // like `letterBox`, but never larger than before
  clampToWidth,   // the same by the width alone
  clampToHeight,  // the same by the height alone
};

/// The factors that fit a size, or what an object measures on the screen.
engine::Point getObjectScaleValue(engine::Size, engine::Size box, Fit = Fit::letterBox);
engine::Point getObjectScaleValue(const engine::DisplayObject&, engine::Size box, Fit = Fit::letterBox);
/// Multiplies the object's scale by them.
void zoomObject(engine::DisplayObject&, engine::Size box, Fit = Fit::letterBox);

}  // namespace lib
