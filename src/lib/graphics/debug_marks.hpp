#pragma once
// Red marks on top of the stage, for debugging. Each removes itself after 1.5 s.

#include "engine/display/object.hpp"

namespace lib {

/// Draws a frame around a box in content coordinates.
void rangeDisplay(const engine::Bounds&);
/// Draws a dot on the object's origin.
void centerDisplay(const engine::DisplayObject&);

}  // namespace lib
