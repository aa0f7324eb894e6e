#include "picture.hpp"

#include <spng.h>  // stands first because jpeglib.h needs the stdio.h that it includes

#include <jpeglib.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

#include "files.hpp"

namespace bake {
namespace {

using File = std::unique_ptr<FILE, int (*)(FILE*)>;

File created(const std::filesystem::path& file) {
  File out(std::fopen(file.c_str(), "wb"), std::fclose);
  if (!out) throw std::runtime_error("cannot write " + file.string());
  return out;
}

/// Takes a running mean along the rows and then along the columns.
void boxBlur(Plane& plane, int radius, Edge edge) {
  if (radius < 1) return;
  const int width = plane.width, height = plane.height;
  const float share = 1.f / (2 * radius + 1);
  auto inside = [&](int i, int n) { return edge == Edge::wrap ? (i % n + n) % n : std::clamp(i, 0, n - 1); };
  Plane across(width, height);
  for (int y = 0; y < height; y++) {
    const float* in = plane.row(y);
    float* out = across.row(y);
    float sum = 0;
    for (int i = -radius; i <= radius; i++) sum += in[inside(i, width)];
    for (int x = 0; x < width; x++) {
      out[x] = sum * share;
      sum += in[inside(x + radius + 1, width)] - in[inside(x - radius, width)];
    }
  }
  std::vector<float> sums(width);
  auto row = [&](int y) { return across.row(inside(y, height)); };
  for (int i = -radius; i <= radius; i++)
    for (int x = 0; x < width; x++) sums[x] += row(i)[x];
  for (int y = 0; y < height; y++) {
    const float *entering = row(y + radius + 1), *leaving = row(y - radius);
    float* out = plane.row(y);
    for (int x = 0; x < width; x++) {
      out[x] = sums[x] * share;
      sums[x] += entering[x] - leaving[x];
    }
  }
}

uint32_t* rowOf(cairo_surface_t* surface, int y) {
  return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface) +
                                     size_t(y) * cairo_image_surface_get_stride(surface));
}

uint8_t byteOf(float value) { return uint8_t(std::clamp(value, 0.f, 1.f) * 255 + .5f); }

void savePng(const Picture& picture, const std::filesystem::path& file) {
  std::vector<uint8_t> bytes(picture.values.size());
  for (size_t i = 0; i < bytes.size(); i += 4) {
    const float* in = &picture.values[i];
    bytes[i + 3] = byteOf(in[3]);
    for (int c = 0; c < 3 && bytes[i + 3]; c++) bytes[i + c] = byteOf(in[c] / in[3]);
  }
  const File out = created(file);
  const std::unique_ptr<spng_ctx, decltype(&spng_ctx_free)> png(spng_ctx_new(SPNG_CTX_ENCODER), spng_ctx_free);
  spng_ihdr header{};
  header.width = picture.width;
  header.height = picture.height;
  header.bit_depth = 8;
  header.color_type = SPNG_COLOR_TYPE_TRUECOLOR_ALPHA;
  spng_set_ihdr(png.get(), &header);
  spng_set_png_file(png.get(), out.get());
  spng_set_option(png.get(), SPNG_IMG_COMPRESSION_LEVEL, 3);  // higher levels gain little on grainy paper
  spng_set_option(png.get(), SPNG_FILTER_CHOICE, SPNG_FILTER_CHOICE_SUB);
  if (spng_encode_image(png.get(), bytes.data(), bytes.size(), SPNG_FMT_PNG, SPNG_ENCODE_FINALIZE) != 0 ||
      std::fflush(out.get()) != 0)
    throw std::runtime_error("cannot write " + file.string());
}

/// Makes the colours of a PNG file's palette opaque that are nearly so, and those clear that are nearly clear. The app
/// draws much faster where a picture is opaque, and smooths the edges of one that is not clear there.
void snapAlpha(const std::filesystem::path& file) {
  constexpr uint8_t nearlyClear = 10, nearlyOpaque = 242;
  std::string png = read(file);
  const size_t chunk = png.find("tRNS"), data = chunk + 4;  // after a chunk's name come its bytes and their checksum
  if (chunk == png.npos || chunk > png.find("IDAT")) return;
  const auto bytes = reinterpret_cast<uint8_t*>(png.data());
  const size_t end = data + (bytes[chunk - 2] << 8 | bytes[chunk - 1]);
  for (size_t i = data; i < end; i++) {
    if (bytes[i] <= nearlyClear) bytes[i] = 0;
    if (bytes[i] >= nearlyOpaque) bytes[i] = 255;
  }
  const auto sum = crc32(0, bytes + chunk, uInt(end - chunk));
  for (int i = 0; i < 4; i++) bytes[end + i] = uint8_t(sum >> (24 - 8 * i));
  write(file, png);
}

/// Gives a PNG file a palette of at most 256 colours, which halves its size and the time to read it. A picture in which
/// that could be seen keeps all its colours.
void reduceColours(const std::filesystem::path& file) {
  constexpr int couldBeSeen = 99;
  // Pictures are made side by side already, and several threads would not always give the same bytes.
  const char* command[] = {"env",      "OMP_NUM_THREADS=1", "pngquant", "--force",    "--speed=3", "--quality=80-92",
                           "--output", file.c_str(),        "256",      file.c_str(), nullptr};
  pid_t program = 0;
  int status = 0;
  if (posix_spawnp(&program, command[0], nullptr, nullptr, const_cast<char**>(command), environ) != 0 ||
      waitpid(program, &status, 0) != program || !WIFEXITED(status) ||
      (WEXITSTATUS(status) != 0 && WEXITSTATUS(status) != couldBeSeen))
    throw std::runtime_error("pngquant cannot write " + file.string());
  snapAlpha(file);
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
  jpeg_set_quality(&jpeg, 88, TRUE);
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

void Plane::add(const Plane& other, float share) {
  for (size_t i = 0; i < values.size(); i++) values[i] += share * other.values[i];
}

void blur(Plane& plane, float sigma, Edge edge) {
  // Three box blurs come close to a Gaussian one.
  const int radius = int(std::lround((std::sqrt(4 * sigma * sigma + 1) - 1) / 2));
  for (int i = 0; i < 3; i++) boxBlur(plane, radius, edge);
}

Area Area::grown(int margin, int width, int height) const {
  return {std::max(0, left - margin), std::max(0, top - margin), std::min(width, right + margin),
          std::min(height, bottom + margin)};
}

Picture cropped(const Picture& picture, Area area) {
  if (area.right > picture.width || area.bottom > picture.height) throw std::runtime_error("the window is too large");
  Picture out(area.right - area.left, area.bottom - area.top);
  out.left = picture.left + area.left;
  out.top = picture.top + area.top;
  for (int y = 0; y < out.height; y++) std::copy_n(picture.at(area.left, area.top + y), out.width * 4, out.at(0, y));
  return out;
}

Picture trimmed(const Picture& picture, int margin) {
  int left = picture.width, top = picture.height, right = -1, bottom = -1;
  for (int y = 0; y < picture.height; y++)
    for (int x = 0; x < picture.width; x++) {
      if (picture.at(x, y)[3] <= .02f) continue;
      left = std::min(left, x);
      right = std::max(right, x);
      top = std::min(top, y);
      bottom = y;
    }
  if (right < 0) throw std::runtime_error("nothing is drawn");
  return cropped(picture, Area{left, top, right + 1, bottom + 1}.grown(margin, picture.width, picture.height));
}

Picture halved(const Picture& picture) {
  Picture out((picture.width + 1) / 2, (picture.height + 1) / 2);
  for (int y = 0; y < out.height; y++)
    for (int x = 0; x < out.width; x++) {
      const int right = std::min(2 * x + 1, picture.width - 1), below = std::min(2 * y + 1, picture.height - 1);
      for (int c = 0; c < 4; c++)
        out.at(x, y)[c] = (picture.at(2 * x, 2 * y)[c] + picture.at(right, 2 * y)[c] + picture.at(2 * x, below)[c] +
                           picture.at(right, below)[c]) /
                          4;
    }
  return out;
}

void save(const Picture& picture, const std::filesystem::path& file) {
  if (file.extension() == ".jpg") {
    saveJpeg(picture, file);
  } else {
    savePng(picture, file);
    reduceColours(file);
  }
}

Picture fromSurface(cairo_surface_t* surface) {
  return fromSurface(surface, {0, 0, cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface)});
}

Picture fromSurface(cairo_surface_t* surface, Area area) {
  constexpr int shifts[] = {16, 8, 0, 24};  // where red, green, blue and alpha lie in a pixel
  cairo_surface_flush(surface);
  Picture out(area.right - area.left, area.bottom - area.top);
  out.left = area.left;
  out.top = area.top;
  for (int y = 0; y < out.height; y++) {
    const uint32_t* row = rowOf(surface, area.top + y) + area.left;
    for (int x = 0; x < out.width; x++)
      for (int c = 0; c < 4; c++) out.at(x, y)[c] = float((row[x] >> shifts[c]) & 255) / 255;
  }
  return out;
}

void mirror(cairo_surface_t* surface) {
  cairo_surface_flush(surface);
  const int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
  for (int y = 0; y < height; y++) std::reverse(rowOf(surface, y), rowOf(surface, y) + width);
  cairo_surface_mark_dirty(surface);
}

std::optional<Area> paintedArea(cairo_surface_t* surface) {
  cairo_surface_flush(surface);
  const int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
  std::optional<Area> area;
  for (int y = 0; y < height; y++) {
    const uint32_t* row = rowOf(surface, y);
    int first = 0, end = width;
    while (first < width && !row[first]) first++;
    if (first == width) continue;
    while (!row[end - 1]) end--;
    area = area ? Area{std::min(area->left, first), area->top, std::max(area->right, end), y + 1}
                : Area{first, y, end, y + 1};
  }
  return area;
}

}  // namespace bake
