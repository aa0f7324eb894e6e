/*
 * Loads skeletons from the app's resources and shares each one among those who use it at the same
 * time. The constructor parses the skeleton and then lets the optional psd.json beside it replace
 * the settings. Names and papers of slots are looked up later in what these two steps left behind.
 */
#include "app/lib/spine_helper/skeleton_file.hpp"

#include "app/ui/scene_draw/draw_config.hpp"
#include "engine/core/calls.hpp"
#include "engine/files/files.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/collections/data_manager.hpp"

namespace app {
namespace skeleton_file {

constexpr auto resource = engine::Directory::resource;

struct Cache : std::map<std::string, std::weak_ptr<const SkeletonFile>> {};

std::string folder(const std::string& name) { return "assets/spine/shape/" + name + "/"; }
std::string document(const std::string& name, const std::string& file) { return folder(name) + "export/" + file; }

}  // namespace skeleton_file

std::shared_ptr<const SkeletonFile> SkeletonFile::load(const std::string& name, const std::string& file) {
  // The key is the full path, so two files of one skeleton are cached apart. The cache holds weak
  // pointers: a file is freed with its last user and read again when next asked for.
  auto& cached = lib::app().shared<skeleton_file::Cache>()[skeleton_file::document(name, file)];
  auto held = cached.lock();
  // When the constructor throws, the entry stays empty and the next call tries again.
  if (!held) cached = held = std::make_shared<SkeletonFile>(name, file);
  return held;
}

bool SkeletonFile::exists(const std::string& name) {
  return engine::run().files->exists(skeleton_file::document(name, "skeleton.json"), skeleton_file::resource);
}

SkeletonFile::SkeletonFile(std::string skeletonName, const std::string& file) : name(std::move(skeletonName)) {
  const std::string path = skeleton_file::document(name, file);
  const auto text = engine::run().files->read(path, skeleton_file::resource);
  if (!text) throw engine::Error("cannot load " + path);
  const auto read = engine::skeleton::parseSkeleton(*text);
  if (!read) throw engine::Error(path + ": " + read.error);
  data = read.data;
  rootConfig = lib::Settings(data->config);
  // This has to follow the skeleton's own config, since a layout overrides it. A missing layout is
  // no error.
  if (const auto layout = lib::Data::loadJson(skeleton_file::document(name, "psd.json"), skeleton_file::resource))
    readLayout(*layout);
}

void SkeletonFile::readLayout(const engine::Json& layout) {
  const auto whole = layout.value("skeleton", engine::Json::object());
  // A layout without a config leaves the root settings empty rather than keeping the skeleton's.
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
  // The layout is searched by attachment name, so the slot must hold an attachment. The slot's own
  // name serves when the layout doesn't list it.
  const auto inLayout = layoutSlots_.find(slot.attachment->name);
  return lib::Settings(inLayout == layoutSlots_.end() ? slot.data->name : inLayout->second);
}

std::string SkeletonFile::material(const engine::skeleton::Slot& slot) const {
  // The slot's settings go before the root's, so even a slot's "m" beats the root's "material". A
  // value of "12" gives "large/12", while the default paper keeps its bare name. An empty result
  // means that no paper is set.
  for (const lib::Settings& settings : {customData(slot), rootConfig})
    for (const char* key : {"material", "m"})
      if (const auto paper = settings.value(key))
        return *paper == DrawConfig::defaultMaterial ? *paper : "large/" + *paper;
  return {};
}

}  // namespace app
