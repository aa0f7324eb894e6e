#pragma once
// Lines of text as textures.

#include <memory>
#include <string>
#include <unordered_map>

#include "engine/core/geometry.hpp"
#include "engine/graphics/texture.hpp"

namespace engine {

enum class Font { app, system, systemBold };

class Fonts {
 public:
  Fonts();
  ~Fonts();

  /// A file in the resource directory. Without one a font of the system stands in.
  void setAppFont(const std::string& file);

  static constexpr double largestLetters = 512, widestLabel = 8192;  // pixels

  /// The size of a line in units. Broken text has one too.
  Size measure(Font, double size, const std::string& text);
  /// White letters of that size in pixels, shared while anybody holds them; nothing for an empty text.
  TextureRef label(Font, double pixels, const std::string& text);

 private:
  struct Faces;
  std::unique_ptr<Faces> faces_;
  std::unordered_map<std::string, std::weak_ptr<Texture>> labels_;
};

}  // namespace engine
