#pragma once
// Colours as text: shape->setColor(hexColor("#ff8000"));

#include <string>

#include "engine/core/geometry.hpp"

namespace lib {

/// Parses "rrggbb" or "rrggbbaa", ignoring "#" and spaces. Missing digits count as F. Throws for any other character.
engine::Color hexColor(const std::string& hex);

}  // namespace lib
