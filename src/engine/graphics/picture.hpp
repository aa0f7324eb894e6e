#pragma once
// Pictures in memory, and their files.

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/core/geometry.hpp"

namespace engine {

/// An 8-bit picture, premultiplied RGBA, top row first.
struct Picture {
  int width = 0, height = 0;
  std::vector<unsigned char> pixels;
};

/// Reads PNG and JPEG, whatever the file's name. Returns nothing when the file is missing, damaged or absurdly large.
std::optional<Picture> readPicture(const std::string& path);
/// Does the same for a file that is not the app's own. A few bytes can hold a huge picture, so it reads none with more
/// than 2048 by 2048 pixels.
std::optional<Picture> readForeignPicture(const std::string& path);
/// Returns the size in pixels that `readPicture` would give if all that follows the file's header is sound.
std::optional<Size> readPictureSize(const std::string& path);
/// Does what `readPicture` does, for the bytes of a file.
std::optional<Picture> decodePicture(std::span<const unsigned char> file);
/// Reads a photo like `readPicture`, but halved until neither side is above `largestSide` pixels, and turned upright by
/// the EXIF orientation of a JPEG file.
std::optional<Picture> readPhoto(const std::string& path, int largestSide);

/// Returns the picture at half its width and height.
Picture halved(const Picture&);
/// Returns the picture halved until neither side is above `largestSide` pixels.
Picture reduced(Picture, int largestSide);

/// Returns the bytes of a PNG file, or none when the picture is empty or its size does not match its pixels.
std::string encodePng(const Picture&);
/// Writes straight into the file. For what a user shall find again, use `encodePng` and `Files::write`.
[[nodiscard]] bool writePng(const std::string& path, const Picture&);

}  // namespace engine
