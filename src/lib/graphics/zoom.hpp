#pragma once
// Scales things to fit a box.
//
//   zoomObject(*thumbnail, {300, 300}, Fit::clamp);

#include "engine/display/object.hpp"

namespace lib {

/// All but `zoomStretch` keep the aspect ratio.
enum class Fit {
  letterBox,      // the largest size that lies inside the box
  zoomEven,       // the smallest size that covers the box
  zoomStretch,    // exactly the box
  clamp,          // shrinks to lie inside the box, but never enlarges
  clampToWidth,   // shrinks to the box's width, but never enlarges
  clampToHeight,  // shrinks to the box's height, but never enlarges
};

/// These return the x and y scale factors that fit a size, or an object's size on the screen, to the box. A factor that
/// would be infinite is 1.
engine::Point getObjectScaleValue(engine::Size, engine::Size box, Fit = Fit::letterBox);
engine::Point getObjectScaleValue(const engine::DisplayObject&, engine::Size box, Fit = Fit::letterBox);
/// Scales an object so that its size on the screen fits the box.
void zoomObject(engine::DisplayObject&, engine::Size box, Fit = Fit::letterBox);

}  // namespace lib
