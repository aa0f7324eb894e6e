#pragma once
// Colours as text: shape->setColor(hexColor("#ff8000"));

#include <string>

#include "engine/core/geometry.hpp"

namespace lib {

/// Parses "rrggbb" or "rrggbbaa", ignoring "#" and spaces. Missing digits count as F. Throws for any other character.
engine::Color hexColor(const std::string& hex);
/// Takes channels from 0 to 255, and throws for any other number.
engine::Color fromRGB(double r, double g, double b);
engine::Color randomColor();

}  // namespace lib
