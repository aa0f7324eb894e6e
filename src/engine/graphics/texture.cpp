#include "engine/graphics/texture.hpp"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>
#include <utility>

#include "engine/files/files.hpp"
#include "engine/graphics/outline.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/run.hpp"

namespace engine {
namespace texture {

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

void Texture::allocate() {
  const int levels = std::bit_width(static_cast<unsigned>(std::max(pixelWidth_, pixelHeight_)));
  glGenTextures(1, &id_);
  glBindTexture(GL_TEXTURE_2D, id_);
  glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, pixelWidth_, pixelHeight_);
  reducedStale_ = true;
}

void Texture::upload(const Picture& picture) {
  if (picture.width > pixelWidth_ || picture.height > pixelHeight_) return upload(texture::halved(picture));
  glBindTexture(GL_TEXTURE_2D, id_);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                  picture.pixels.data());
}

Texture::~Texture() {
  const auto living = living_.lock();
  if (!living) return;
  living->erase(this);
  glDeleteTextures(1, &id_);
}

void Textures::enrol(Texture& texture, int pixelWidth, int pixelHeight) {
  texture.pixelWidth_ = pixelWidth, texture.pixelHeight_ = pixelHeight;
  texture.allocate();
  texture.living_ = living_;
  living_->insert(&texture);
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
    made->shared_ = pixels;
    made->wrap_ = wrap;
  } else {
    const auto read = [path = run().files->path(file, directory)] { return readPicture(path); };
    const auto picture = read();
    if (!picture) return nullptr;
    made = make(*picture);
    if (directory == Directory::resource) made->source_ = read;  // other files change and go
  }
  made->file_ = file;
  made->directory_ = directory;
  std::erase_if(loaded_, [](const auto& entry) { return entry.second.expired(); });
  loaded_[key] = made;
  return made;
}

const Outlines& Textures::outlines(const std::string& file, double deviation, Directory directory) {
  const auto [entry, isNew] = outlines_.try_emplace({directory, file, deviation});
  if (isNew)
    if (const auto picture = readPicture(run().files->path(file, directory)))
      entry->second = traceOutlines(*picture, deviation);
  return entry->second;
}

TextureRef Textures::make(const Picture& picture, Wrap wrap) {
  int width = picture.width, height = picture.height;
  while (std::max(width, height) > run().renderer->largestTexture())
    width = std::max(1, width / 2), height = std::max(1, height / 2);
  TextureRef made(new Texture);
  enrol(*made, width, height);
  made->upload(picture);
  made->width_ = picture.width;
  made->height_ = picture.height;
  made->wrap_ = wrap;
  made->opaque_ = texture::isOpaque(picture);
  made->clearEdge_ = texture::hasClearEdge(picture);
  return made;
}

TextureTotals Textures::totals() const {
  TextureTotals totals;
  for (const Texture* texture : *living_) {
    totals.textures += 1;
    totals.canvases += texture->canvas_;
    totals.bytes += static_cast<size_t>(texture->pixelWidth_) * texture->pixelHeight_ * 4 * 4 / 3;  // and reduced
  }
  return totals;
}

void Textures::keep() {
  for (Texture* texture : *living_)
    if (!texture->source_) texture->kept_ = run().renderer->read(*texture);
}

void Textures::restore() {
  for (Texture* texture : *living_) {
    texture->allocate();
    run().renderer->clear(*texture);
    if (texture->kept_)
      texture->upload(*texture->kept_);
    else if (const auto picture = texture->source_ ? texture->source_() : std::nullopt)
      texture->upload(*picture);
  }
}

void Textures::dropKept() {
  for (Texture* texture : *living_) texture->kept_.reset();
}

}  // namespace engine
