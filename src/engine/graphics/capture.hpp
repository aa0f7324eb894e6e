#pragma once
// Pictures of what is on the screen, at its own sharpness.

#include <memory>
#include <span>
#include <string>

#include "engine/display/shapes.hpp"
#include "engine/files/files.hpp"

namespace engine {

/// The object with all below it as it looks now, what lies off the screen too, on a transparent ground. The image has
/// the size that the object had on the screen and stands nowhere yet.
std::shared_ptr<Image> capture(DisplayObject&);
/// A box of the screen.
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
