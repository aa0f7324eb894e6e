#pragma once

#include "assets.hpp"
#include "list.hpp"

namespace bake {

/// Writes a table for each sprite sheet: one {x, y, width, height, spriteName} for each
/// line "frame FILE X Y WIDTH HEIGHT [NAME]", in their order. Writes an animation of a sheet's frames for each line
/// "sequence FILE SHEET TIME PASSES FRAME ...", with the time in ms.
void writeSheets(const std::vector<Line>& lines, Assets& assets);

}  // namespace bake
