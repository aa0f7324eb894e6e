#pragma once

#include "assets.hpp"
#include "list.hpp"

namespace bake {

/// Orders the papers that cover characters, one for each line "paper NAME ...", and their samples in the picker.
void orderMaterials(const std::vector<Line>& lines, Assets& assets);

}  // namespace bake
