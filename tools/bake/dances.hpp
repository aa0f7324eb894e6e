#pragma once

#include "assets.hpp"

namespace bake {

/// Turns the dances of a folder (*.dance, see art/dances/README.md) into the animations of a character template, which
/// becomes the skeleton "roles1/<name>".
void writeDances(const std::filesystem::path& folder, const std::string& name, Assets& assets);

}  // namespace bake
