#pragma once

#include "assets.hpp"
#include "list.hpp"

namespace bake {

/// Asks for the papers that cover characters, one for each line "paper NAME ...", and for their samples in the picker.
void orderMaterials(const std::vector<Line>& lines, Assets& assets);

}  // namespace bake
