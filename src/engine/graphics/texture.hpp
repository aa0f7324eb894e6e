#pragma once
// Pixels on the graphics card: pictures from files, and canvases that are drawn into.

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <tuple>
#include <unordered_set>
#include <vector>

#include "engine/files/directory.hpp"
#include "engine/graphics/outline.hpp"
#include "engine/graphics/paint.hpp"
#include "engine/graphics/picture.hpp"

namespace engine {

class DisplayObject;
class Group;
class Renderer;

enum class Wrap { clamp, repeat };

/// Living textures and their bytes on the graphics card.
struct TextureTotals {
  int textures = 0, canvases = 0;
  size_t bytes = 0;
};

class Texture {
 public:
  virtual ~Texture();
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;
  /// In units: of a picture its pixels, of a canvas the size it was made with.
  double width() const { return width_; }
  double height() const { return height_; }
  const std::string& file() const { return file_; }
  Directory directory() const { return directory_; }
  /// Replaces the pixels of a texture from `Textures::make`, as for a video. Returns false and changes nothing when the
  /// picture has another size, or would have to be blended in another way.
  [[nodiscard]] bool setPixels(const Picture&);

 protected:
  friend class DrawList;
  friend class Renderer;
  friend class Textures;
  Texture() = default;
  /// Makes room on the graphics card, for the mipmaps too.
  void allocate();
  void upload(const Picture&);
  /// The texture whose pixels these are.
  const Texture& owner() const { return shared_ ? *shared_ : *this; }

  double width_ = 0, height_ = 0;
  int pixelWidth_ = 0, pixelHeight_ = 0;
  std::string file_;
  Directory directory_ = Directory::resource;
  Wrap wrap_ = Wrap::clamp;  // the drawing's, not the pixels': textures of one file share theirs
  bool opaque_ = false;      // may be drawn without blending
  bool clearEdge_ = false;   // fades out on all sides by itself
  bool canvas_ = false;
  mutable bool reducedStale_ = true;  // the mipmaps are made when they are first drawn
  unsigned id_ = 0;

 private:
  TextureRef shared_;
  std::weak_ptr<std::unordered_set<Texture*>> living_;
  std::function<std::optional<Picture>()> source_;  // gives the pixels again; without it they are kept at a suspend
  std::optional<Picture> kept_;
};

/// A texture that display objects are drawn into; transparent at first, origin at its centre. Any number of shapes show
/// it at once. Every call takes effect at once and in order. Pixels survive suspend and resume.
class CanvasTexture : public Texture {
 public:
  /// The drawing list. Objects in it take no touches, count as displayed, and may stay and be animated.
  Group& list() { return *list_; }
  /// Draws what was added since the last render over the present content.
  void render();
  /// Clears, then draws the whole list.
  void renderAnew();
  /// Draws an object over the present content and lets it go.
  void draw(const std::shared_ptr<DisplayObject>&);
  /// The content as it is now, in a new canvas.
  std::shared_ptr<CanvasTexture> copy() const;

 private:
  friend class Textures;
  friend class Renderer;
  CanvasTexture() = default;
  std::shared_ptr<Group> list_;
  double pixelScale_ = 1;
};

class Textures {
 public:
  /// Nothing when the file is missing or damaged. The same file is loaded once as long as anybody holds it.
  TextureRef load(const std::string& file, Directory = Directory::resource, Wrap = Wrap::clamp);
  /// Several at once, which is quicker: they are decoded side by side. Hold the answer until they are in use.
  [[nodiscard]] std::vector<TextureRef> loadAll(const std::set<std::string>& files, Directory = Directory::resource);
  struct Reading;
  using ReadAhead = std::vector<std::shared_ptr<Reading>>;
  /// Begins to decode files of the assets beside the loop. As long as the result is held, `load` and `outlines` take
  /// the pictures from there, and wait for one only if it is not finished yet.
  [[nodiscard]] ReadAhead readAhead(const std::set<std::string>& files);
  TextureRef make(const Picture&, Wrap = Wrap::clamp);
  /// What `traceOutlines` finds in a picture file, found once.
  const Outlines& outlines(const std::string& file, double deviation, Directory = Directory::resource);
  /// `pixelScale`: pixels for each unit.
  std::shared_ptr<CanvasTexture> makeCanvas(double width, double height, double pixelScale = 1);

  /// What is alive; canvases count as textures too.
  TextureTotals totals() const;

  // A phone may take the graphics context away from an app in the background.
  /// Copies into memory the pixels that no file of the app can give again.
  void keep();
  /// Puts all textures into a new context.
  void restore();
  void dropKept();

 private:
  using Key = std::tuple<std::string, Directory, Wrap>;
  TextureRef held(const Key&) const;
  TextureRef remember(const Key&, TextureRef);
  TextureRef fromFile(const std::string& file, Directory, const std::optional<Picture>&);
  std::shared_ptr<Reading> reading(const std::string& file, Directory) const;
  void enrol(Texture&, int pixelWidth, int pixelHeight);

  std::shared_ptr<std::unordered_set<Texture*>> living_ = std::make_shared<std::unordered_set<Texture*>>();
  std::map<Key, std::weak_ptr<Texture>> loaded_;
  std::map<std::string, std::weak_ptr<Reading>> readings_;  // by file of the assets
  std::map<std::tuple<Directory, std::string, double>, Outlines> outlines_;
};

}  // namespace engine
