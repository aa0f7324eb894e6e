#pragma once

#include <filesystem>
#include <functional>
#include <string>

namespace bake {

/// Returns a hash of the text, as 32 hexadecimal digits.
std::string digestOf(const std::string& text);

/// Keeps what has been rendered for all checkouts and builds of a user: a folder of files for each digest of sources.
/// It lies in $PAPER_FRIENDS_CACHE or ~/.cache/paper-friends, and may be deleted between builds.
class Cache {
 public:
  using Fill = std::function<void(const std::filesystem::path& folder)>;

  Cache();

  /// Returns the folder of that digest, made by `fill` when there is none. It appears whole or not at all, so any
  /// number of threads and programs may ask at once.
  std::filesystem::path folder(const std::string& digest, const Fill& fill) const;

 private:
  std::filesystem::path root_;
};

}  // namespace bake
