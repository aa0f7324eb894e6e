#include "lib/graphics/images.hpp"

#include "engine/core/calls.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/files/data.hpp"

namespace lib {

Images::Images() {
  const auto list = Data::loadJson("assets/image_info.json", Directory::resource);
  if (!list) return;
  for (auto& [path, size] : list->items()) list_[path] = {size.at(0), size.at(1)};
}

std::optional<engine::Size> Images::getImageInfo(const std::string& path) const {
  const auto found = list_.find(path);
  return found == list_.end() ? std::nullopt : std::optional(found->second);
}

engine::Size Images::listedSize(const std::string& path) const {
  if (const auto size = getImageInfo(path)) return *size;
  throw engine::Error("cannot find [" + path + "] in image info data");
}

std::shared_ptr<engine::Image> Images::newImageRect(engine::Group& parent, const std::string& path) const {
  const engine::Size size = listedSize(path);
  const auto texture = engine::run().textures->load(path);
  if (!texture) throw engine::Error("cannot load " + path);
  return parent.add<engine::Image>(texture, size);
}

std::shared_ptr<engine::Image> Images::newBorderedImageRect(engine::Group& parent, const std::string& path,
                                                            double extra) const {
  const auto image = newImageRect(parent, path);
  const double width = image->width(), height = image->height();
  image->setSize(width + extra, height + extra);
  image->setFillScale(width / image->width(), height / image->height());
  image->setFillOffset(extra / 2 * image->texture()->width() / width, extra / 2 * image->texture()->height() / height);
  return image;
}

engine::SheetRef Images::getSheet(const std::string& path, const std::string& tablePath) const {
  const auto table = Data::loadJson(tablePath, Directory::resource);
  if (!table) throw engine::Error("cannot load " + tablePath);
  std::vector<engine::Sheet::Frame> frames;
  for (const Json& box : *table)
    frames.push_back({box.at("x"), box.at("y"), box.at("width"), box.at("height"), box.value("spriteName", "")});
  if (auto sheet = engine::loadSheet(path, std::move(frames), listedSize(path))) return sheet;
  throw engine::Error("cannot load " + path);
}

Images::Animation Images::loadAnimation(const std::string& path) const {
  const auto animation = Data::loadJson(path, Directory::resource);
  const size_t folder = path.rfind("animations/");
  if (!animation || folder == path.npos) throw engine::Error("cannot load the animation " + path);
  const std::string sheets = path.substr(0, folder), name = animation->at("sheet");
  const Json& sequence = animation->at("sequence");
  return {getSheet(sheets + name + ".png", sheets + "sheet/" + name + ".json"),
          {.name = sequence.at("name"),
           .frames = sequence.at("frames"),
           .time = sequence.at("time"),
           .loopCount = sequence.at("loopCount")}};
}

Images::SheetInfo Images::getSheetInfo(const std::string& animationPath) const {
  const Animation animation = loadAnimation(animationPath);
  const int first = animation.sequence.frames.at(0);
  return {animation.sheet, first, animation.sheet->frames.at(first - 1)};
}

std::shared_ptr<engine::Sprite> Images::newSprite(const std::string& animationPath) const {
  const Animation animation = loadAnimation(animationPath);
  return std::make_shared<engine::Sprite>(animation.sheet, std::vector{animation.sequence});
}

std::vector<std::string> Images::getImagesPathByPattern(const std::string& text) const {
  std::vector<std::string> paths;
  for (auto& [path, size] : list_)
    if (path.find(text) != path.npos && path.find('@') == path.npos) paths.push_back(path);
  return paths;
}

}  // namespace lib
