#pragma once

#include "assets.hpp"
#include "list.hpp"

namespace bake {

/// Writes level documents and the documents of their pictures.
///   cutout NAME X Y WIDTH HEIGHT     a piece of the picture, from its upper left corner
///   level NAME PICTURE               begins a level with the picture levels/scene/sprites/PICTURE.png
///   scenery CUTOUT X Y               its middle on the 1536 x 2048 screen; the lowest first
///   shelter X Y                      a place where a character may appear, as large as the cutout "shelter"
void writeLevels(const std::vector<Line>& lines, Assets& assets);

}  // namespace bake
