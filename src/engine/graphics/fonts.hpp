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

  /// Sets the file of `Font::app`, in the resource directory. If it is missing, a font of the system stands in.
  void setAppFont(const std::string& file);

  static constexpr double largestLetters = 512, widestLabel = 8192;  // pixels

  /// Returns the size of a line in units, also for text that is not valid UTF-8.
  Size measure(Font, double size, const std::string& text);
  /// Returns a line in white letters of that size in pixels, shared while anybody holds it. Null for an empty text.
  TextureRef label(Font, double pixels, const std::string& text);

 private:
  struct Faces;
  std::unique_ptr<Faces> faces_;
  std::unordered_map<std::string, std::weak_ptr<Texture>> labels_;
};

}  // namespace engine
