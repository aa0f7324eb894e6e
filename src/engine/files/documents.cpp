#include "engine/files/documents.hpp"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <filesystem>

#include "engine/core/calls.hpp"

namespace engine {

std::string documentsPath(const std::string& given) {
  using std::filesystem::path;
  if (!given.empty()) return absolute(path(given));
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') return path(data) / "paper-friends";
  const char* home = std::getenv("HOME");
  return absolute(path(home && *home ? home : ".") / ".local/share/paper-friends");
}

DocumentsLock::DocumentsLock(const std::string& documents) {
  const std::string path = documentsPath(documents);
  std::error_code ignored;
  std::filesystem::create_directories(path, ignored);
  descriptor_ = ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (descriptor_ >= 0 && ::flock(descriptor_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
    ::close(descriptor_);
    throw Error("It is running already, perhaps minimised, with the works in " + path + ". Look for its window.");
  }
}

DocumentsLock::~DocumentsLock() {
  if (descriptor_ >= 0) ::close(descriptor_);
}

}  // namespace engine
