#include "lib/graphics/images.hpp"

#include <nlohmann/json.hpp>

#include "engine/core/calls.hpp"
#include "engine/files/files.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/json/json.hpp"
#include "engine/run.hpp"

namespace lib {

Images::Images() {
  const auto text = engine::run().files->read("assets/image_info.json", engine::Directory::resource);
  const auto list = text ? engine::parseJson(*text) : std::nullopt;
  if (!list) return;
  for (auto& [path, size] : list->items()) list_[path] = {size.at(0), size.at(1)};
}

std::optional<engine::Size> Images::getImageInfo(const std::string& path) const {
  const auto found = list_.find(path);
  return found == list_.end() ? std::nullopt : std::optional(found->second);
}

std::shared_ptr<engine::Image> Images::newImageRect(engine::Group& parent, const std::string& path) const {
  const auto size = getImageInfo(path);
  if (!size) throw engine::Error("cannot find [" + path + "] in image info data");
  const auto texture = engine::run().textures->load(path);
  if (!texture) throw engine::Error("cannot load " + path);
  return parent.add<engine::Image>(texture, size);
}

std::vector<std::string> Images::getImagesPathByPattern(const std::string& text) const {
  std::vector<std::string> paths;
  for (auto& [path, size] : list_)
    if (path.find(text) != path.npos && path.find('@') == path.npos) paths.push_back(path);
  return paths;
}

}  // namespace lib
