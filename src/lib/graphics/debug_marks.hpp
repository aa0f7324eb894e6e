#pragma once
// Marks on top of the stage, for debugging. Each removes itself after a moment.

#include <span>
#include <string>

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
/// Writes a line at the top of the screen for 4 s.
void logOnScreen(const std::string& message);

}  // namespace lib
