#pragma once
// Textures that are loaded ahead of use or held for later. Objects hold what they show themselves, so nothing is ever
// taken from the screen here.
//
//   app().textures->preload({"assets/images/scene/calculater/frame.png"});

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/graphics/texture.hpp"

namespace lib {

class TextureCache {
 public:
  void preload(const std::vector<std::string>& files);
  void clearPreload(const std::vector<std::string>& files);

  void addTexture(const std::string& file, engine::TextureRef);
  /// Nothing when it is not held.
  engine::TextureRef getTexture(const std::string& file) const;
  void clearTexturesByCondition(const std::function<bool(const std::string& file)>&);
  void clearTextures() { textures_.clear(); }

 private:
  std::map<std::string, engine::TextureRef> textures_;
};

}  // namespace lib
