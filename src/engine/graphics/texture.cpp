#include "engine/graphics/texture.hpp"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>
#include <utility>

#include "engine/files/files.hpp"
#include "engine/graphics/outline.hpp"
#include "engine/run.hpp"

namespace engine {
namespace texture {

/// Halves a picture that the graphics card cannot hold.
Picture halved(const Picture& from) {
  Picture to{std::max(1, from.width / 2), std::max(1, from.height / 2), {}};
  to.pixels.resize(static_cast<size_t>(to.width) * to.height * 4);
  for (int y = 0; y < to.height; ++y)
    for (int x = 0; x < to.width; ++x)
      for (int c = 0; c < 4; ++c) {
        const int x2 = std::min(2 * x + 1, from.width - 1), y2 = std::min(2 * y + 1, from.height - 1);
        const auto at = [&](int px, int py) {
          return from.pixels[(static_cast<size_t>(py) * from.width + px) * 4 + c];
        };
        to.pixels[(static_cast<size_t>(y) * to.width + x) * 4 + c] =
            static_cast<unsigned char>((at(2 * x, 2 * y) + at(x2, 2 * y) + at(2 * x, y2) + at(x2, y2) + 2) / 4);
      }
  return to;
}

bool isOpaque(const Picture& picture) {
  for (size_t i = 3; i < picture.pixels.size(); i += 4)
    if (picture.pixels[i] != 255) return false;
  return true;
}

bool hasClearEdge(const Picture& picture) {
  const auto clear = [&](int x, int y) {
    return picture.pixels[(static_cast<size_t>(y) * picture.width + x) * 4 + 3] == 0;
  };
  for (int x = 0; x < picture.width; ++x)
    if (!clear(x, 0) || !clear(x, picture.height - 1)) return false;
  for (int y = 0; y < picture.height; ++y)
    if (!clear(0, y) || !clear(picture.width - 1, y)) return false;
  return true;
}

}  // namespace texture

void Texture::allocate(std::shared_ptr<TextureTotals> totals, int pixelWidth, int pixelHeight, bool reduced) {
  const int levels = reduced ? std::bit_width(static_cast<unsigned>(std::max(pixelWidth, pixelHeight))) : 1;
  pixelWidth_ = pixelWidth;
  pixelHeight_ = pixelHeight;
  glGenTextures(1, &id_);
  glBindTexture(GL_TEXTURE_2D, id_);
  glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, pixelWidth, pixelHeight);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, reduced ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);

  totals_ = std::move(totals);
  bytes_ = static_cast<size_t>(pixelWidth) * pixelHeight * 4;
  if (reduced) bytes_ += bytes_ / 3;
  totals_->textures += 1;
  totals_->bytes += bytes_;
}

Texture::~Texture() {
  if (!totals_) return;
  glDeleteTextures(1, &id_);
  totals_->textures -= 1;
  totals_->bytes -= bytes_;
}

TextureRef Textures::load(const std::string& file, Directory directory, Wrap wrap) {
  const std::string key = std::to_string(static_cast<int>(directory)) + (wrap == Wrap::repeat ? "r" : "c") + file;
  const auto known = loaded_.find(key);
  if (known != loaded_.end())
    if (auto held = known->second.lock()) return held;

  TextureRef made;
  if (wrap == Wrap::repeat) {
    const auto pixels = load(file, directory);
    if (!pixels) return nullptr;
    made.reset(new Texture);
    made->width_ = pixels->width_, made->height_ = pixels->height_;
    made->pixelWidth_ = pixels->pixelWidth_, made->pixelHeight_ = pixels->pixelHeight_;
    made->opaque_ = pixels->opaque_;
    made->clearEdge_ = pixels->clearEdge_;
    made->id_ = pixels->id_;
    made->shared_ = pixels;
    made->wrap_ = wrap;
  } else {
    const auto picture = readPicture(run().files->path(file, directory));
    if (!picture) return nullptr;
    made = make(*picture);
  }
  made->file_ = file;
  made->directory_ = directory;
  std::erase_if(loaded_, [](const auto& entry) { return entry.second.expired(); });
  loaded_[key] = made;
  return made;
}

const std::vector<Point>& Textures::outline(const std::string& file, double deviation, Directory directory) {
  const auto [entry, isNew] = outlines_.try_emplace({directory, file, deviation});
  if (isNew)
    if (const auto picture = readPicture(run().files->path(file, directory)))
      entry->second = traceOutline(*picture, deviation);
  return entry->second;
}

TextureRef Textures::make(const Picture& picture, Wrap wrap) {
  int largest = 0;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
  Picture smaller;
  const Picture* shown = &picture;
  while (largest > 0 && std::max(shown->width, shown->height) > largest) {
    smaller = texture::halved(*shown);
    shown = &smaller;
  }

  TextureRef made(new Texture);
  made->allocate(totals_, shown->width, shown->height, true);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, shown->width, shown->height, GL_RGBA, GL_UNSIGNED_BYTE, shown->pixels.data());
  glGenerateMipmap(GL_TEXTURE_2D);
  made->width_ = picture.width;
  made->height_ = picture.height;
  made->wrap_ = wrap;
  made->opaque_ = texture::isOpaque(*shown);
  made->clearEdge_ = texture::hasClearEdge(*shown);
  return made;
}

}  // namespace engine
