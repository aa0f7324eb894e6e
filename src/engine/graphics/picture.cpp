#include "engine/graphics/picture.hpp"

#include <png.h>
#include <turbojpeg.h>

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <memory>

namespace engine {
namespace picture {

constexpr std::uint64_t maxPixels = 1 << 25;       // held in memory: 128 MB
constexpr std::uint64_t maxPhotoPixels = 1 << 26;  // of a photo that is made smaller while it is read
constexpr std::uint64_t maxPhotoWork = 1 << 30;    // pixels times passes over them

std::optional<Picture> blank(std::uint64_t width, std::uint64_t height) {
  if (width == 0 || height == 0 || width * height > maxPixels) return {};
  Picture picture{static_cast<int>(width), static_cast<int>(height), {}};
  picture.pixels.resize(width * height * 4);
  return picture;
}

void premultiply(std::vector<unsigned char>& pixels) {
  for (size_t i = 0; i < pixels.size(); i += 4) {
    const unsigned a = pixels[i + 3];
    if (a == 255) continue;
    for (size_t c = i; c < i + 3; ++c) pixels[c] = static_cast<unsigned char>((pixels[c] * a + 127) / 255);
  }
}

std::optional<Picture> decodePng(std::span<const unsigned char> file) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  const std::unique_ptr<png_image, decltype(&png_image_free)> freed(&image, png_image_free);
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return {};
  image.format = PNG_FORMAT_RGBA;
  auto picture = blank(image.width, image.height);
  if (!picture || !png_image_finish_read(&image, nullptr, picture->pixels.data(), 0, nullptr)) return {};
  premultiply(picture->pixels);
  return picture;
}

std::optional<Picture> decodeJpeg(std::span<const unsigned char> file) {
  const std::unique_ptr<void, decltype(&tjDestroy)> reader(tjInitDecompress(), tjDestroy);
  int width = 0, height = 0, sampling = 0, colours = 0;
  if (!reader || tjDecompressHeader3(reader.get(), file.data(), file.size(), &width, &height, &sampling, &colours) ||
      width <= 0 || height <= 0)
    return {};
  const std::uint64_t size = static_cast<std::uint64_t>(width) * height;
  std::uint64_t passes = 0;
  for (size_t i = 1; i < file.size(); ++i) passes += file[i - 1] == 0xff && file[i] == 0xda;
  if (size > maxPhotoPixels || size * passes > maxPhotoWork) return {};
  if (size > maxPixels) width = (width + 1) / 2, height = (height + 1) / 2;

  auto picture = blank(width, height);
  if (!picture) return {};
  const int failed = tjDecompress2(reader.get(), file.data(), file.size(), picture->pixels.data(), width, 0, height,
                                   TJPF_RGBA, TJFLAG_LIMITSCANS);
  if (failed && tjGetErrorCode(reader.get()) == TJERR_FATAL) return {};  // a cut-off photo shows what it has
  return picture;
}

}  // namespace picture

std::optional<Picture> decodePicture(std::span<const unsigned char> file) {
  if (file.size() < 4) return {};
  if (file[0] == 0x89 && file[1] == 'P') return picture::decodePng(file);
  if (file[0] == 0xff && file[1] == 0xd8) return picture::decodeJpeg(file);
  return {};
}

std::optional<Picture> readPicture(const std::string& path) {
  std::error_code error;
  if (!std::filesystem::is_regular_file(path, error)) return {};
  const auto size = std::filesystem::file_size(path, error);
  if (error || size > picture::maxPixels * 4) return {};
  std::vector<unsigned char> bytes(size);
  std::ifstream file(path, std::ios::binary);
  if (!file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(size))) return {};
  return decodePicture(bytes);
}

std::string encodePng(const Picture& picture) {
  if (picture.width <= 0 || picture.height <= 0 ||
      picture.pixels.size() != static_cast<size_t>(picture.width) * picture.height * 4)
    return {};
  std::vector<unsigned char> straight = picture.pixels;
  for (size_t i = 0; i < straight.size(); i += 4) {
    const unsigned a = straight[i + 3];
    if (a == 0 || a == 255) continue;
    for (size_t c = i; c < i + 3; ++c)
      straight[c] = static_cast<unsigned char>(std::min(255u, (straight[c] * 255 + a / 2) / a));
  }

  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = picture.width;
  image.height = picture.height;
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string file(size, 0);
  if (!png_image_write_to_memory(&image, file.data(), &size, 0, straight.data(), 0, nullptr)) return {};
  file.resize(size);
  return file;
}

bool writePng(const std::string& path, const Picture& picture) {
  const std::string bytes = encodePng(picture);
  std::ofstream file(path, std::ios::binary);
  return !bytes.empty() && file.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush();
}

}  // namespace engine
