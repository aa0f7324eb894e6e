#pragma once
// The signature by which the maker's server knows that an upload comes from the app.

#include <optional>
#include <string>

#include "engine/files/directory.hpp"

namespace lib {

/// The digest of the secret prefix and the file's bytes; nothing when the file can't be read.
std::optional<std::string> calculateMD5(const std::string& path, engine::Directory = engine::Directory::documents);

}  // namespace lib
