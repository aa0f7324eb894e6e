#pragma once

#include <string>

#include "sound.hpp"

namespace bake {

/// Makes a short sound from its recipe (sound/README.md explains the lines). Throws std::runtime_error with the line
/// that cannot be read.
Sound makeEffect(const std::string& recipe);

}  // namespace bake
