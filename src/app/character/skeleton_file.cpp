#include "app/character/skeleton_file.hpp"

#include <filesystem>

#include "app/character/draw_config.hpp"
#include "engine/core/calls.hpp"
#include "engine/files/files.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/files/data.hpp"

namespace app {
namespace skeleton_file {

constexpr auto resource = engine::Directory::resource;

struct Cache : std::map<std::string, std::weak_ptr<const SkeletonFile>> {};

bool isPath(const std::string& name) { return name.ends_with(".json"); }
std::string folder(const std::string& name) {
  if (!isPath(name)) return "assets/spine/shape/" + name + "/";
  return std::filesystem::path(name).parent_path().parent_path().string() + "/";
}
std::string document(const std::string& name, const std::string& file) {
  return isPath(name) && file == "skeleton.json" ? name : folder(name) + "export/" + file;
}

}  // namespace skeleton_file

std::shared_ptr<const SkeletonFile> SkeletonFile::load(const std::string& name, const std::string& file) {
  using namespace skeleton_file;
  auto& cached = lib::app().shared<Cache>()[document(name, file)];
  if (auto held = cached.lock()) return held;
  const auto skeleton = lib::Data::loadJson(document(name, file), resource);
  const auto layout = lib::Data::loadJson(document(name, "psd.json"), resource);
  if (!skeleton) throw engine::Error("cannot load " + document(name, file));
  auto loaded = std::make_shared<const SkeletonFile>(name, *skeleton, layout ? &*layout : nullptr);
  cached = loaded;
  return loaded;
}

bool SkeletonFile::exists(const std::string& name) {
  return engine::run().files->exists(skeleton_file::document(name, "skeleton.json"), skeleton_file::resource);
}

SkeletonFile::SkeletonFile(std::string skeletonName, const engine::Json& skeleton, const engine::Json* layout)
    : name(std::move(skeletonName)) {
  const auto read = engine::skeleton::readSkeleton(skeleton);
  if (!read) throw engine::Error(name + ": " + read.error);
  data = read.data;
  rootConfig = lib::Settings(data->config);
  if (layout) readLayout(*layout);
}

void SkeletonFile::readLayout(const engine::Json& layout) {
  const auto whole = layout.value("skeleton", engine::Json::object());
  rootConfig = lib::Settings(whole.value("config", ""));
  resizeRatio = whole.value("resizeRatio", resizeRatio);
  for (const auto& slot : layout.value("slots", engine::Json::array()))
    layoutSlots_.emplace(slot.value("attachment", ""), slot.value("name", ""));
}

std::string SkeletonFile::getSkinRootPath() const { return skeleton_file::folder(name) + "images/"; }

std::string SkeletonFile::thumbPath(const std::string& attachment) const {
  return "assets/spine/shape_ext/" + name + "/thumbs/" + attachment + ".png";
}

lib::Settings SkeletonFile::customData(const engine::skeleton::Slot& slot) const {
  const auto inLayout = layoutSlots_.find(slot.attachment->name);
  return lib::Settings(inLayout == layoutSlots_.end() ? slot.data->name : inLayout->second);
}

std::optional<std::string> SkeletonFile::valueByKey(const engine::skeleton::Slot& slot, std::string_view key) const {
  const auto own = customData(slot).value(key);
  return own ? own : rootConfig.value(key);
}

std::string SkeletonFile::material(const engine::skeleton::Slot& slot) const {
  for (const lib::Settings& settings : {customData(slot), rootConfig})
    for (const char* key : {"material", "m"})
      if (const auto paper = settings.value(key))
        return *paper == DrawConfig::defaultMaterial ? *paper : "large/" + *paper;
  return {};
}

}  // namespace app
