#pragma once
// Pixels on the graphics card: pictures from files, and canvases that are drawn into.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/files/directory.hpp"
#include "engine/graphics/paint.hpp"

namespace engine {

class DisplayObject;
class Group;
class Renderer;

enum class Wrap { clamp, repeat };

class Texture {
 public:
  virtual ~Texture();
  /// In units: of a picture its pixels, of a canvas the size it was made with.
  double width() const { return width_; }
  double height() const { return height_; }
  const std::string& file() const { return file_; }
  Directory directory() const { return directory_; }

 protected:
  friend class Renderer;
  friend class Textures;
  Texture() = default;
  double width_ = 0, height_ = 0;
  int pixelWidth_ = 0, pixelHeight_ = 0;
  std::string file_;
  Directory directory_ = Directory::resource;
  Wrap wrap_ = Wrap::clamp;
  unsigned id_ = 0;
};

/// A texture that display objects are drawn into; transparent at first, origin at its centre. Any number of shapes show
/// it at once. Every call takes effect at once and in order. Pixels survive suspend and resume.
class CanvasTexture : public Texture {
 public:
  ~CanvasTexture() override;
  /// The drawing list. Objects in it take no touches, count as displayed, and may stay and be animated.
  Group& list() { return *list_; }
  /// Draws what was added since the last render over the present content.
  void render();
  /// Clears, then draws the whole list.
  void renderAnew();
  /// The content as it is now, in a new canvas.
  std::shared_ptr<CanvasTexture> copy() const;

 private:
  friend class Textures;
  friend class Renderer;
  CanvasTexture() = default;
  std::shared_ptr<Group> list_;
  int rendered_ = 0;
  unsigned framebuffer_ = 0;
};

/// An 8-bit picture in memory, premultiplied RGBA, top row first.
struct Picture {
  int width = 0, height = 0;
  std::vector<unsigned char> pixels;
};

class Textures {
 public:
  /// Nothing when the file is missing or damaged. The same file is loaded once as long as anybody holds it.
  TextureRef load(const std::string& file, Directory = Directory::resource, Wrap = Wrap::clamp);
  TextureRef make(const Picture&, Wrap = Wrap::clamp);
  /// `pixelScale`: pixels for each unit.
  std::shared_ptr<CanvasTexture> makeCanvas(double width, double height, double pixelScale = 1);

  int count() const;
  int canvasCount() const;
  size_t bytes() const;
};

/// Reads PNG and JPEG; nothing when the file is missing or damaged.
std::optional<Picture> readPicture(const std::string& path);
[[nodiscard]] bool writePng(const std::string& path, const Picture&);

}  // namespace engine
