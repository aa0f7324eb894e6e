#include "save.hpp"

#include <spng.h>  // stands first because jpeglib.h needs the stdio.h that it includes

#include <jpeglib.h>
#include <libimagequant.h>
#include <omp.h>

#include <algorithm>
#include <array>
#include <memory>
#include <stdexcept>

namespace bake {
namespace {

/// Owns an object of a C library, which the function `free` ends.
template <class Object, auto free>
struct Free {
  void operator()(Object* object) const { free(object); }
};
template <class Object, auto free>
using Owned = std::unique_ptr<Object, Free<Object, free>>;
using File = Owned<FILE, std::fclose>;

File created(const std::filesystem::path& file) {
  File out(std::fopen(file.c_str(), "wb"));
  if (!out) throw std::runtime_error("cannot write " + file.string());
  return out;
}

/// Red, green, blue and alpha from 0 to 255.
using Colour = std::array<int, 4>;

uint8_t byteOf(float value) { return uint8_t(std::clamp(value, 0.f, 1.f) * 255 + .5f); }

std::vector<uint8_t> withoutPremultiplying(const Picture& picture) {
  std::vector<uint8_t> bytes(picture.values.size());
  for (size_t i = 0; i < bytes.size(); i += 4) {
    const float* in = &picture.values[i];
    bytes[i + 3] = byteOf(in[3]);
    for (int c = 0; c < 3 && bytes[i + 3]; c++) bytes[i + c] = byteOf(in[c] / in[3]);
  }
  return bytes;
}

/// A picture whose pixels are numbers of colours.
struct IndexedPicture {
  std::vector<liq_color> palette;
  std::vector<uint8_t> pixels;
};

IndexedPicture reduceColours(const Picture& picture) {
  // Pictures are made side by side already, and several threads would not always find the same colours.
  omp_set_num_threads(1);
  const std::vector<uint8_t> bytes = withoutPremultiplying(picture);
  const Owned<liq_attr, liq_attr_destroy> options(liq_attr_create());
  liq_set_speed(options.get(), 3);
  liq_set_quality(options.get(), 0, 92);  // takes fewer than 256 colours where more could not be seen
  const Owned<liq_image, liq_image_destroy> image(
      liq_image_create_rgba(options.get(), bytes.data(), picture.width, picture.height, 0));
  liq_result* found = nullptr;
  if (!image || liq_image_quantize(image.get(), options.get(), &found) != LIQ_OK)
    throw std::runtime_error("no palette can be found");
  const Owned<liq_result, liq_result_destroy> result(found);
  liq_set_dithering_level(found, 0);  // the paper's grain hides all steps
  IndexedPicture out;
  out.pixels.resize(bytes.size() / 4);
  liq_write_remapped_image(found, image.get(), out.pixels.data(), out.pixels.size());
  const liq_palette& palette = *liq_get_palette(found);
  out.palette.assign(palette.entries, palette.entries + palette.count);
  return out;
}

/// Makes colours opaque that are nearly so, and those clear that are nearly clear. The app draws much faster where a
/// picture is opaque, and smooths the edges of one that is not clear there.
void snapAlpha(std::vector<liq_color>& palette) {
  constexpr uint8_t nearlyClear = 4, nearlyOpaque = 242;
  for (liq_color& colour : palette) {
    if (colour.a <= nearlyClear) colour = {};
    if (colour.a >= nearlyOpaque) colour.a = 255;
  }
}

/// Gives a pixel the colour of a neighbour where nobody can tell the two apart. Paper's fine grain then takes a quarter
/// less room.
void joinAlike(IndexedPicture& indexed, const Picture& picture) {
  constexpr int seenOnPaper = 100, seenInShadow = 6;  // squares of distances; shadows are smooth, and would show steps
  const auto distance = [](const Colour& a, const Colour& b) {
    int sum = 0;
    for (int c = 0; c < 4; c++) sum += (a[c] - b[c]) * (a[c] - b[c]);
    return sum;
  };
  std::vector<Colour> palette;
  for (const auto& [r, g, b, a] : indexed.palette) palette.push_back({r * a / 255, g * a / 255, b * a / 255, a});
  for (int y = 0; y < picture.height; y++)
    for (int x = 0; x < picture.width; x++) {
      const float* in = picture.at(x, y);
      const Colour colour{byteOf(in[0]), byteOf(in[1]), byteOf(in[2]), byteOf(in[3])};
      uint8_t* pixel = &indexed.pixels[size_t(y) * picture.width + x];
      int least = colour[3] == 255 ? seenOnPaper : seenInShadow;
      const auto compare = [&](const uint8_t* neighbour) {
        const int found = distance(colour, palette[*neighbour]);
        if (found >= least) return;
        least = found;
        *pixel = *neighbour;
      };
      if (x > 0) compare(pixel - 1);
      if (y == 0) continue;
      const uint8_t* above = pixel - picture.width;
      compare(above);
      if (x > 0) compare(above - 1);
      if (x + 1 < picture.width) compare(above + 1);
    }
}

void savePng(const Picture& picture, const std::filesystem::path& file) {
  IndexedPicture indexed = reduceColours(picture);
  snapAlpha(indexed.palette);
  joinAlike(indexed, picture);

  spng_ihdr header{};
  header.width = picture.width;
  header.height = picture.height;
  header.bit_depth = 8;
  header.color_type = SPNG_COLOR_TYPE_INDEXED;
  spng_plte colours{};
  spng_trns alphas{};
  colours.n_entries = uint32_t(indexed.palette.size());
  for (size_t i = 0; i < indexed.palette.size(); i++) {
    const auto [r, g, b, a] = indexed.palette[i];
    colours.entries[i] = {r, g, b, 0};
    alphas.type3_alpha[i] = a;
    if (a < 255) alphas.n_type3_entries = uint32_t(i + 1);
  }

  const File out = created(file);
  const Owned<spng_ctx, spng_ctx_free> png(spng_ctx_new(SPNG_CTX_ENCODER));
  spng_set_png_file(png.get(), out.get());
  spng_set_ihdr(png.get(), &header);
  spng_set_plte(png.get(), &colours);
  if (alphas.n_type3_entries > 0) spng_set_trns(png.get(), &alphas);
  spng_set_option(png.get(), SPNG_IMG_COMPRESSION_LEVEL, 9);
  spng_set_option(png.get(), SPNG_FILTER_CHOICE, SPNG_FILTER_CHOICE_NONE);  // numbers of colours have no slopes
  if (spng_encode_image(png.get(), indexed.pixels.data(), indexed.pixels.size(), SPNG_FMT_PNG, SPNG_ENCODE_FINALIZE) !=
          0 ||
      std::fflush(out.get()) != 0)
    throw std::runtime_error("cannot write " + file.string());
}

void saveJpeg(const Picture& picture, const std::filesystem::path& file) {
  const File out = created(file);
  jpeg_compress_struct jpeg{};
  jpeg_error_mgr errors{};
  jpeg.err = jpeg_std_error(&errors);
  jpeg_create_compress(&jpeg);
  jpeg_stdio_dest(&jpeg, out.get());
  jpeg.image_width = picture.width;
  jpeg.image_height = picture.height;
  jpeg.input_components = 3;
  jpeg.in_color_space = JCS_RGB;
  jpeg_set_defaults(&jpeg);
  jpeg_set_quality(&jpeg, 85, TRUE);
  jpeg.optimize_coding = TRUE;
  jpeg_start_compress(&jpeg, TRUE);
  std::vector<JSAMPLE> line(size_t(picture.width) * 3);
  for (int y = 0; y < picture.height; y++) {
    for (int x = 0; x < picture.width; x++)
      for (int c = 0; c < 3; c++) line[x * 3 + c] = byteOf(picture.at(x, y)[c]);
    JSAMPROW row = line.data();
    jpeg_write_scanlines(&jpeg, &row, 1);
  }
  jpeg_finish_compress(&jpeg);
  jpeg_destroy_compress(&jpeg);
  if (std::fflush(out.get()) != 0) throw std::runtime_error("cannot write " + file.string());
}

}  // namespace

void save(const Picture& picture, const std::filesystem::path& file) {
  if (file.extension() == ".jpg")
    saveJpeg(picture, file);
  else
    savePng(picture, file);
}

}  // namespace bake
