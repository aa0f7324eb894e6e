#include "engine/graphics/png_size.hpp"

#include <spng.h>

#include <cstdio>
#include <memory>

namespace engine {

std::optional<Size> readPngSize(const std::string& path) {
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rbe"), std::fclose);
  const std::unique_ptr<spng_ctx, decltype(&spng_ctx_free)> png(spng_ctx_new(0), spng_ctx_free);
  spng_ihdr header{};
  if (!file || spng_set_png_file(png.get(), file.get()) || spng_get_ihdr(png.get(), &header)) return std::nullopt;
  return Size{static_cast<double>(header.width), static_cast<double>(header.height)};
}

}  // namespace engine
