#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace bake {

/// The whole content of a file. Both throw when they fail.
std::string read(const std::filesystem::path& file);
void write(const std::filesystem::path& file, const std::string& text);

/// All files below a folder, sorted by their paths.
std::vector<std::filesystem::path> filesBelow(const std::filesystem::path& folder);

}  // namespace bake
