#include "engine/graphics/png_size.hpp"

#include <spng.h>

#include <cstdio>
#include <memory>

namespace engine {
namespace {

std::optional<spng_ihdr> readHeader(const std::string& path) {
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rbe"), std::fclose);
  const std::unique_ptr<spng_ctx, decltype(&spng_ctx_free)> png(spng_ctx_new(0), spng_ctx_free);
  spng_set_image_limits(png.get(), mostPngSide, mostPngSide);
  spng_ihdr header{};
  if (!file || spng_set_png_file(png.get(), file.get()) || spng_get_ihdr(png.get(), &header)) return std::nullopt;
  return header;
}

}  // namespace

std::optional<Size> readPngSize(const std::string& path) {
  const auto header = readHeader(path);
  if (!header) return std::nullopt;
  return Size{static_cast<double>(header->width), static_cast<double>(header->height)};
}

std::optional<double> readPngEffort(const std::string& path) {
  const auto header = readHeader(path);
  if (!header) return std::nullopt;
  const int factor = (header->bit_depth == 16 ? 2 : 1) * (header->interlace_method != SPNG_INTERLACE_NONE ? 2 : 1);
  return static_cast<double>(header->width) * header->height * factor;
}

}  // namespace engine
