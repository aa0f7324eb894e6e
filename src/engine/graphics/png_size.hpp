#pragma once

#include <optional>
#include <string>

#include "engine/core/geometry.hpp"

namespace engine {

/// Returns the size in pixels that a PNG file's header tells, without reading the rest. Returns nothing for a missing
/// file or one of another format.
std::optional<Size> readPngSize(const std::string& path);

/// Returns the number of pixels that an ordinary PNG file would have which takes as long to unpack: those of this one,
/// twice with 16 bits a channel, and twice if it is interlaced. Returns nothing for the same files as above.
std::optional<double> readPngEffort(const std::string& path);

}  // namespace engine
