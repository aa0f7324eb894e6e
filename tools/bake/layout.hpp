#pragma once

#include "assets.hpp"

namespace bake {

/// Writes psd/<name>/layout.json for every <name>.txt of a folder, once the pictures are rendered.
/// art/README.md tells how such a text is written.
void writeLayouts(const std::filesystem::path& folder, Assets& assets);

}  // namespace bake
