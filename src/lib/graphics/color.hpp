#pragma once
// Colours as text: shape->setColor(hexColor("#ff8000"));

#include <string>

#include "engine/core/geometry.hpp"

namespace lib {

/// Six or eight hexadecimal digits, with or without a number sign. Throws when they are none.
engine::Color hexColor(const std::string& hex);

}  // namespace lib
