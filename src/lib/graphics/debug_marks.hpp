#pragma once
// Red marks on top of the stage, for debugging. Each removes itself after 1.5 s.

#include <span>

#include "engine/display/shapes.hpp"

namespace lib {

/// Draws a frame around a box in content coordinates.
void rangeDisplay(const engine::Bounds&);
/// Draws a dot on the object's origin.
void centerDisplay(const engine::DisplayObject&);
/// Draws a dot on each of these points in content coordinates, one after the other, so that their order shows.
void pointsDisplay(std::span<const engine::Point>);
/// Draws a shape, translucent, where its position in content coordinates is.
void shapeDisplay(const std::shared_ptr<engine::Shape>&);

}  // namespace lib
