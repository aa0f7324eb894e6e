#pragma once
// Pictures of what is on the screen, at its own sharpness.

#include <memory>
#include <string>

#include "engine/display/shapes.hpp"
#include "engine/files/files.hpp"

namespace engine {

/// The object with all below it as it looks now, what lies off the screen too, on a transparent ground. The image has
/// the size that the object had on the screen and stands nowhere yet.
std::shared_ptr<Image> capture(DisplayObject&);
/// A box of the screen.
std::shared_ptr<Image> captureScreen(const Bounds&);

/// The same as a PNG file. Hidden children are not drawn but widen the picture.
[[nodiscard]] Result savePicture(DisplayObject&, const std::string& name, Directory = Directory::documents);
/// The same into the user's picture library.
[[nodiscard]] Result saveToLibrary(DisplayObject&);

}  // namespace engine
