#pragma once
// A skeleton among the assets with its settings and the places of its pictures. It is cached while anybody holds it.
//
//   assets/spine/shape/<name>/export/skeleton.json        the skeleton
//                             export/psd.json             optional: its settings go before the skeleton's own
//                             images/<attachment>.png
//   assets/spine/shape_ext/<name>/thumbs/<attachment>.png at half the size

#include <map>
#include <memory>
#include <string>

#include "engine/skeleton/skeleton.hpp"
#include "lib/text/settings.hpp"

namespace app {

class SkeletonFile {
 public:
  /// Loads by a name such as "eye/3_l", "roles1/princess" or "tutorial", or by the path of the skeleton's own file in
  /// such a folder elsewhere: "assets/FOLDER/export/FILE.json". Throws when it is missing or damaged.
  static std::shared_ptr<const SkeletonFile> load(const std::string& name, const std::string& file = "skeleton.json");
  static bool exists(const std::string& name);
  SkeletonFile(std::string name, const engine::Json& skeleton, const engine::Json* layout = nullptr);

  const std::string name;
  std::shared_ptr<const engine::skeleton::SkeletonData> data;
  lib::Settings rootConfig;
  double resizeRatio = 0.6;  // for a face: how large its members are, where 0.6 is the usual size

  std::string getSkinRootPath() const;
  std::string imagePath(const std::string& attachment) const { return getSkinRootPath() + attachment + ".png"; }
  std::string thumbPath(const std::string& attachment) const;

  /// Returns the artist's settings for a slot, which must have an attachment.
  lib::Settings customData(const engine::skeleton::Slot&) const;
  /// Returns one of them, or that of the whole skeleton if the slot has none.
  std::optional<std::string> valueByKey(const engine::skeleton::Slot&, std::string_view key) const;
  /// Returns the paper that such a slot begins with; empty when it shows its own picture.
  std::string material(const engine::skeleton::Slot&) const;

 private:
  void readLayout(const engine::Json&);

  std::map<std::string, std::string> layoutSlots_;  // the slots' names in "psd.json", by attachment
};

}  // namespace app
