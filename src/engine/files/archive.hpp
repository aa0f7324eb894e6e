#pragma once
// Zip archives and digests.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/files.hpp"

namespace engine {

/// Packs files into an archive in the given order, each under its name without the folder. The archive is written whole
/// or not at all.
[[nodiscard]] Result compress(Files&, const std::vector<std::string>& sources, Directory from,
                              const std::string& archive, Directory to);

/// Unpacks into a base directory, or an existing folder of it (with a closing slash), and returns the names of the
/// files. Returns nothing, and keeps nothing, when a write fails or the archive is damaged, holds over 1000 files or
/// 64 MB, or has a name twice or one with a folder in it.
std::optional<std::vector<std::string>> uncompress(Files&, const std::string& archive, Directory from, Directory to,
                                                   const std::string& folder = {});

/// Returns the MD5 digest as 32 lower-case hexadecimal digits.
std::string md5(std::string_view bytes);

}  // namespace engine
