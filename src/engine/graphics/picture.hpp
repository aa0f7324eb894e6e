#pragma once
// Pictures in memory, and their files.

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {

/// An 8-bit picture, premultiplied RGBA, top row first.
struct Picture {
  int width = 0, height = 0;
  std::vector<unsigned char> pixels;
};

/// Reads PNG and JPEG, whatever the file's name; nothing when the file is missing, damaged or absurdly large.
std::optional<Picture> readPicture(const std::string& path);
std::optional<Picture> decodePicture(std::span<const unsigned char> file);
/// Reads a photo like `readPicture`, but halved until neither side is above `largestSide` pixels, and turned upright by
/// the EXIF orientation of a JPEG file.
std::optional<Picture> readPhoto(const std::string& path, int largestSide);

/// Returns the picture at half its width and height.
Picture halved(const Picture&);
/// Returns the picture halved until neither side is above `largestSide` pixels.
Picture reduced(Picture, int largestSide);

/// The bytes of a file; none when the picture is broken. What a user shall find again is best written by `Files`.
std::string encodePng(const Picture&);
[[nodiscard]] bool writePng(const std::string& path, const Picture&);

}  // namespace engine
