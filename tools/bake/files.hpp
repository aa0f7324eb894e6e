#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace bake {

// These read and write a whole file, and throw when they fail.
std::string read(const std::filesystem::path& file);
void write(const std::filesystem::path& file, const std::string& text);

/// Returns all files below a folder, sorted by their paths.
std::vector<std::filesystem::path> filesBelow(const std::filesystem::path& folder);

}  // namespace bake
