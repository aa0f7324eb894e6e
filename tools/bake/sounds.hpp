#pragma once

#include "assets.hpp"

namespace bake {

/// Orders audios/<name>.mp3 for every tune and effect below a folder, and writes tempo/<name>.json for the tunes that
/// are danced to. `recipe` is a digest of the code that renders them. sound/README.md tells how they are written.
void orderSounds(const std::filesystem::path& folder, const std::string& recipe, Assets& assets);

}  // namespace bake
