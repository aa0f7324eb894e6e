#pragma once
// Red marks above all scenes, for developers. They go by themselves after a moment.

#include "engine/display/object.hpp"

namespace lib {

/// A frame around a box of the screen.
void rangeDisplay(const engine::Bounds&);
/// A dot on the object's origin.
void centerDisplay(const engine::DisplayObject&);

}  // namespace lib
