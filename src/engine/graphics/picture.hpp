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

/// The bytes of a file; none when the picture is broken. What a user shall find again is best written by `Files`.
std::string encodePng(const Picture&);
[[nodiscard]] bool writePng(const std::string& path, const Picture&);

}  // namespace engine
