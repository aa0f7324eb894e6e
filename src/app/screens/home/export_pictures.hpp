#pragma once
// Which pictures the export of a character consists of, and where they go: a folder for each part, such as "body1" or
// "head2/mouth4", and in it each piece of paper under a random name, beside its painting as "paint_<name>".

#include <string>
#include <vector>

#include "app/character/combination_object.hpp"

namespace app {

struct ExportPicture {
  /// A piece of the character, or a copy of a painting that is in no group.
  std::shared_ptr<engine::DisplayObject> object;
  /// The folder below the export's own, and the file's name without ".png".
  std::string folder, name;
};

/// Returns the pictures in the order of writing. The character must have been built with canvases, or it yields no
/// paintings.
std::vector<ExportPicture> exportPictures(const CombinationObject&);

}  // namespace app
