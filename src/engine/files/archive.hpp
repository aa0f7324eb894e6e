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

/// What `uncompress` has unpacked, or why it has not.
struct Unpacked {
  enum class Failure { none, damaged, noStorage } failure = Failure::none;
  std::vector<std::string> names = {};
  explicit operator bool() const { return failure == Failure::none; }
};

/// Unpacks into a base directory, or an existing folder of it (with a closing slash). Fails, and keeps nothing, when a
/// write fails or the archive is damaged: also one that is missing, that holds over 1000 files or 64 MB, or that has a
/// name twice or one with a folder in it.
Unpacked uncompress(Files&, const std::string& archive, Directory from, Directory to, const std::string& folder = {});

/// Returns the MD5 digest as 32 lower-case hexadecimal digits.
std::string md5(std::string_view bytes);
/// Returns the keyed digest HMAC-SHA-512 as 128 such digits.
std::string hmacSha512(std::string_view key, std::string_view bytes);

}  // namespace engine
