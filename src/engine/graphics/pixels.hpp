#pragma once
// The memory of a texture on the graphics card. Only the renderer and the textures know it.
//
// Pixels from a file may still be in the decoder. Whoever needs them then waits, so nobody ever sees them unfinished.

#include <future>
#include <memory>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/graphics/coverage.hpp"
#include "engine/graphics/picture.hpp"

namespace engine {

class Pixels {
 public:
  using Living = std::unordered_set<Pixels*>;
  enum class Kind { picture, canvas };

  /// The size is in pixels, and is halved as often as the card needs. They are entered
  /// in `living` until they are destroyed.
  Pixels(Kind, int pixelWidth, int pixelHeight, const std::shared_ptr<Living>& living);
  ~Pixels();
  Pixels(const Pixels&) = delete;

  bool isCanvas() const { return kind_ == Kind::canvas; }
  int width() const { return width_; }
  int height() const { return height_; }

  /// Takes a picture of the size that was given to the constructor.
  void set(const Picture&, const Coverage&);
  /// Begins to decode a file beside the loop. A larger picture is halved until it fits. The file must never change: it
  /// is read again for a new graphics context.
  void decode(std::string path);
  /// Takes the decoded picture if it is there, and returns false if it is not. Throws when the file was damaged.
  bool finishIfDecoded();

  const Coverage& coverage() {
    if (decoding_.valid()) finish();
    return coverage_;
  }
  /// Returns the OpenGL name of the texture.
  unsigned id();
  /// Binds the texture to the active unit. Mipmaps are made when they are first asked for after a change.
  void bind(bool withMipmaps);
  /// Tells that the texture has other pixels now.
  void changed();

  // See the functions of `Textures` that call these.
  void keep();
  bool isAsKept();
  void restore();
  void dropKept() { kept_.reset(); }

 private:
  struct Decoded {
    Picture picture;
    Coverage coverage;
    std::vector<Picture> mipmaps = {};  // all of them, or none
  };
  static std::optional<Decoded> decodeFile(const std::string& path, int width, int height, int mipmapCount);

  int mipmapCount() const;
  /// Tells whether the mipmaps come from the decoder. All others are made by the graphics card.
  bool decodesMipmaps() const;
  /// Takes the memory, unless that is done. It is taken late, so that a new screen can get what the old one has freed.
  void allocate();
  void upload(const Picture&);
  /// Waits for the decoder. A damaged file leaves the texture clear.
  void finish();

  const Kind kind_;
  int width_, height_;
  unsigned id_ = 0;
  Coverage coverage_;
  bool mipmapsStale_ = true, damaged_ = false;
  std::string path_;  // empty unless a file can give the pixels again
  std::future<std::optional<Decoded>> decoding_;
  std::optional<Picture> kept_;
  std::weak_ptr<Living> living_;
};

}  // namespace engine
