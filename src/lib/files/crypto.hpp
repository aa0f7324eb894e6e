#pragma once
// The signature by which the maker's server knows that an upload comes from the app.

#include <optional>
#include <string>

#include "engine/files/directory.hpp"

namespace lib {

/// Returns the MD5 digest of the secret prefix followed by the file's bytes, or nothing if the file cannot be read.
std::optional<std::string> calculateMD5(const std::string& path, engine::Directory = engine::Directory::documents);

}  // namespace lib
