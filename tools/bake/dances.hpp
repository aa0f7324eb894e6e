#pragma once

#include "assets.hpp"

namespace bake {

/// Turns the dances of a folder (*.dance, see its README.md) into the animations of the character template.
void writeDances(const std::filesystem::path& folder, Assets& assets);

}  // namespace bake
