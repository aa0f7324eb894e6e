#pragma once
// Zip archives and digests.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/files.hpp"

namespace engine {

/// Packs files in order, each under its bare name.
[[nodiscard]] Result compress(Files&, const std::vector<std::string>& sources, Directory from,
                              const std::string& archive, Directory to);

/// Unpacks into a base directory. Answers the paths of the files, or nothing when the archive is damaged, larger than
/// any work of a child, or has an entry that would leave the directory; then nothing of it is kept.
std::optional<std::vector<std::string>> uncompress(Files&, const std::string& archive, Directory from, Directory to);

/// 32 lower-case hexadecimal digits.
std::string md5(std::string_view bytes);

}  // namespace engine
