#include "lib/files/crypto.hpp"

#include "engine/files/archive.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

namespace lib {

std::optional<std::string> calculateMD5(const std::string& path, engine::Directory directory) {
  if (const auto bytes = engine::run().files->read(path, directory))
    return engine::md5(app().config.network.digestPrefix + *bytes);
  app().log.error("Error: file does not exist");
  return {};
}

}  // namespace lib
