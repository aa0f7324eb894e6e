#pragma once
// Pictures of display objects and of the screen: as images, as files, and for the user's picture library.

#include <memory>
#include <span>
#include <string>

#include "engine/display/shapes.hpp"
#include "engine/files/files.hpp"

namespace engine {

/// Returns an image of the object and its descendants as they look now, also of what lies off the screen, on a
/// transparent background. It has the size and the resolution that the object had on the screen, and no parent.
std::shared_ptr<Image> capture(DisplayObject&);
/// Returns an opaque image of a box of the screen, which is given in content units.
std::shared_ptr<Image> captureScreen(const Bounds&);

/// Writes the object's box as a PNG file, at so many pixels for each content unit, whatever the screen's density. No
/// side exceeds 4096 pixels. Hidden children are not drawn but widen the picture. The object need not be on the stage.
[[nodiscard]] Result savePicture(DisplayObject&, const std::string& name, double pixelsPerUnit,
                                 Directory = Directory::documents);

struct PictureFile {
  std::shared_ptr<DisplayObject> object;
  std::string name;
  double pixelsPerUnit = 1;
};
/// Does the same for several, which is quicker: they are encoded side by side. The files are written in order, and the
/// first failure ends it.
[[nodiscard]] Result savePictures(std::span<const PictureFile>, Directory = Directory::documents);

/// Writes the object into the user's picture library, as sharp as the screen shows it.
[[nodiscard]] Result saveToLibrary(DisplayObject&);

}  // namespace engine
