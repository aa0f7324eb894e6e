#pragma once
// Textures that are loaded ahead of use or held for later. Objects hold what they show themselves, so nothing is ever
// taken from the screen here.
//
//   app().textures->preload({"assets/images/scene/calculater/frame.png"});

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/display/sprite.hpp"

namespace lib {

/// A sheet whose frames have names.
struct NamedSheet {
  engine::SheetRef sheet;
  std::map<std::string, int> frameIndex;  // from 1
};

class TextureCache {
 public:
  void preload(const std::vector<std::string>& files);
  void clearPreload(const std::vector<std::string>& files);

  void addTexture(const std::string& file, engine::TextureRef);
  /// Nothing when it is not held.
  engine::TextureRef getTexture(const std::string& file) const;
  void clearTexturesByCondition(const std::function<bool(const std::string& file)>&);
  /// Sheets too.
  void clearTextures() {
    textures_.clear();
    clearSheets();
  }

  void addSheet(const std::string& key, NamedSheet sheet) { sheets_[key] = std::move(sheet); }
  /// Nothing when it is not held.
  const NamedSheet* getSheet(const std::string& key) const;
  void clearSheets() { sheets_.clear(); }

 private:
  std::map<std::string, engine::TextureRef> textures_;
  std::map<std::string, NamedSheet> sheets_;
};

}  // namespace lib
