#pragma once

#include <filesystem>

#include "picture.hpp"

namespace bake {

/// Writes a JPEG file if the name ends in ".jpg", and else a PNG file. That has a palette, with which it takes a
/// quarter of the room and half the time to read. Throws when the file cannot be written.
void save(const Picture& picture, const std::filesystem::path& file);

}  // namespace bake
