#include "cache.hpp"

#include <openssl/sha.h>

#include <cstdlib>
#include <stdexcept>

namespace bake {

namespace fs = std::filesystem;

std::string digestOf(const std::string& text) {
  unsigned char bytes[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(text.data()), text.size(), bytes);
  std::string digest;
  for (int i = 0; i < 16; i++)
    for (const int half : {bytes[i] >> 4, bytes[i] & 15}) digest += "0123456789abcdef"[half];
  return digest;
}

Cache::Cache() {
  const char *chosen = std::getenv("PAPER_FRIENDS_CACHE"), *home = std::getenv("HOME");
  root_ = chosen && *chosen ? fs::path(chosen) : fs::path(home ? home : "/tmp") / ".cache/paper-friends";
}

fs::path Cache::folder(const std::string& digest, const Fill& fill) const {
  const fs::path folder = root_ / digest.substr(0, 2) / digest;
  if (fs::exists(folder)) return folder;

  fs::create_directories(folder.parent_path());
  std::string aside = folder.string() + ".XXXXXX";
  if (!mkdtemp(aside.data())) throw std::runtime_error("cannot write in " + root_.string());
  try {
    fill(aside);
    fs::rename(aside, folder);
  } catch (...) {
    fs::remove_all(aside);
    if (!fs::exists(folder)) throw;  // if it exists, another build was quicker and has the same result
  }
  return folder;
}

}  // namespace bake
