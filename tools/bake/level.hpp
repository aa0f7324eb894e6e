#pragma once

#include "assets.hpp"
#include "list.hpp"

namespace bake {

/// Writes the level documents that the lists describe, and a sprite-sheet document for each of their pictures. The
/// section "Levels" of art/README.md tells the notation.
void writeLevels(const std::vector<Line>& lines, Assets& assets);

}  // namespace bake
