#pragma once

#include <optional>
#include <string>

#include "engine/core/geometry.hpp"

namespace engine {

/// The longest side of a PNG file that is read, in pixels. JPEG knows no longer one, and a single endless row could
/// fill the memory.
constexpr unsigned mostPngSide = 65'535;

/// Returns the size in pixels that a PNG file's header tells, without reading the rest. Returns nothing for a missing
/// file, one of another format, or one with a longer side.
std::optional<Size> readPngSize(const std::string& path);

/// Returns the number of pixels that an ordinary PNG file would have which takes as long to unpack: those of this one,
/// twice with 16 bits a channel, and twice if it is interlaced. Returns nothing for the same files as above.
std::optional<double> readPngEffort(const std::string& path);

}  // namespace engine
