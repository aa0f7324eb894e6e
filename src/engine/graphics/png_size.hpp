#pragma once

#include <optional>
#include <string>

#include "engine/core/geometry.hpp"

namespace engine {

/// Returns the size in pixels that a PNG file's header tells, without reading the rest. Returns nothing for a missing
/// file or one of another format.
std::optional<Size> readPngSize(const std::string& path);

}  // namespace engine
