#include "engine/graphics/texture.hpp"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>
#include <future>
#include <thread>
#include <utility>

#include "engine/files/files.hpp"
#include "engine/graphics/outline.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/run.hpp"

namespace engine {
namespace texture {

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
  // The mipmaps end at about 8 pixels. Smaller ones would hardly be seen, and each costs a software driver a whole
  // pass.
  const unsigned longerSide = std::max(pixelWidth_, pixelHeight_);
  const int levels = std::bit_width(std::max(1u, longerSide / 8));
  glGenTextures(1, &id_);
  glBindTexture(GL_TEXTURE_2D, id_);
  glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, pixelWidth_, pixelHeight_);
  reducedStale_ = true;
}

void Texture::upload(const Picture& picture) {
  if (picture.width > pixelWidth_ || picture.height > pixelHeight_) return upload(halved(picture));
  glBindTexture(GL_TEXTURE_2D, id_);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                  picture.pixels.data());
}

bool Texture::setPixels(const Picture& picture) {
  if (picture.width != width_ || picture.height != height_ || !file_.empty() || canvas_) return false;
  if (opaque_ != texture::isOpaque(picture) || clearEdge_ != texture::hasClearEdge(picture)) return false;
  upload(picture);
  reducedStale_ = true;
  return true;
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

TextureRef Textures::held(const Key& key) const {
  const auto known = loaded_.find(key);
  return known == loaded_.end() ? nullptr : known->second.lock();
}

TextureRef Textures::remember(const Key& key, TextureRef texture) {
  std::tie(texture->file_, texture->directory_, texture->wrap_) = key;
  std::erase_if(loaded_, [](const auto& entry) { return entry.second.expired(); });
  loaded_[key] = texture;
  return texture;
}

TextureRef Textures::fromFile(const std::string& file, Directory directory, const std::optional<Picture>& picture) {
  if (!picture) return nullptr;
  const TextureRef made = make(*picture);
  if (directory == Directory::resource)  // other files change and go
    made->source_ = [path = run().files->path(file, directory)] { return readPicture(path); };
  return remember({file, directory, Wrap::clamp}, made);
}

struct Textures::Reading {
  std::shared_future<std::optional<Picture>> picture;
};

Textures::ReadAhead Textures::readAhead(const std::set<std::string>& files) {
  std::erase_if(readings_, [](const auto& entry) { return entry.second.expired(); });
  ReadAhead started;
  for (const std::string& file : files) {
    if (held({file, Directory::resource, Wrap::clamp})) continue;
    started.push_back(std::make_shared<Reading>(
        Reading{std::async(std::launch::async, readPicture, run().files->path(file, Directory::resource))}));
    readings_[file] = started.back();
  }
  return started;
}

/// The one that was begun ahead, or else one that reads the file when it is asked for its picture.
std::shared_ptr<Textures::Reading> Textures::reading(const std::string& file, Directory directory) const {
  if (const auto begun = readings_.find(file); directory == Directory::resource && begun != readings_.end())
    if (auto kept = begun->second.lock()) return kept;
  return std::make_shared<Reading>(
      Reading{std::async(std::launch::deferred, readPicture, run().files->path(file, directory))});
}

TextureRef Textures::load(const std::string& file, Directory directory, Wrap wrap) {
  if (auto texture = held({file, directory, wrap})) return texture;
  if (wrap == Wrap::clamp) return fromFile(file, directory, reading(file, directory)->picture.get());

  const auto pixels = load(file, directory);
  if (!pixels) return nullptr;
  const TextureRef made(new Texture);
  made->width_ = pixels->width_, made->height_ = pixels->height_;
  made->pixelWidth_ = pixels->pixelWidth_, made->pixelHeight_ = pixels->pixelHeight_;
  made->opaque_ = pixels->opaque_;
  made->clearEdge_ = pixels->clearEdge_;
  made->shared_ = pixels;
  return remember({file, directory, wrap}, made);
}

std::vector<TextureRef> Textures::loadAll(const std::set<std::string>& files, Directory directory) {
  const size_t mostAtOnce = std::max(1u, std::thread::hardware_concurrency());
  const auto launch = files.size() > 1 ? std::launch::async : std::launch::deferred;
  std::vector<TextureRef> textures;
  std::map<std::string, std::future<std::optional<Picture>>> reading;
  const auto finishOne = [&] {
    const auto isRead = [](auto& job) {
      return job.second.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };
    const auto ready = std::ranges::find_if(reading, isRead);
    auto job = reading.extract(ready != reading.end() ? ready : reading.begin());
    if (auto texture = fromFile(job.key(), directory, job.mapped().get())) textures.push_back(std::move(texture));
  };
  for (const std::string& file : files) {
    if (auto texture = held({file, directory, Wrap::clamp})) {
      textures.push_back(std::move(texture));
      continue;
    }
    if (reading.size() == mostAtOnce) finishOne();
    reading[file] = std::async(launch, readPicture, run().files->path(file, directory));
  }
  while (!reading.empty()) finishOne();
  return textures;
}

const Outlines& Textures::outlines(const std::string& file, double deviation, Directory directory) {
  const auto [entry, isNew] = outlines_.try_emplace({directory, file, deviation});
  if (!isNew) return entry->second;
  const auto source = reading(file, directory);
  if (const auto& picture = source->picture.get()) entry->second = traceOutlines(*picture, deviation);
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
    totals.bytes += static_cast<size_t>(texture->pixelWidth_) * texture->pixelHeight_ * 4 * 4 / 3;  // with mipmaps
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
