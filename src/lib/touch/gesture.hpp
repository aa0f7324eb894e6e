#pragma once
// Tells what a finger's stroke means: one of eight directions, or a circle.
//
//   if (checkGesture(points) == Gesture::CW) spin();

#include <optional>
#include <span>
#include <string_view>

#include "engine/core/geometry.hpp"

namespace lib {

/// Directions and senses are those seen on the screen. `stay` is a stroke without a clear direction.
enum class Gesture { up, down, left, right, leftDown, leftUp, rightDown, rightUp, CCW, CW, stay };

/// Returns the enumerator's name, such as "leftUp".
std::string_view gestureName(Gesture);

/// Classifies the points of a stroke, in content coordinates. Returns nothing for fewer than two points.
///
/// A stroke that fans out by more than 40 degrees around its first point is a circle. Otherwise the line from its first
/// to its last point counts: within 15 degrees of an axis it is straight, and beyond that diagonal.
std::optional<Gesture> checkGesture(std::span<const engine::Point>);

}  // namespace lib
