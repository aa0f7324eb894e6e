#pragma once
// Photos as cameras write them, for tests and figures.

#include <turbojpeg.h>

#include <cstring>
#include <fstream>
#include <string>

#include "engine/graphics/picture.hpp"

/// Returns a picture whose quarters are red and green above, blue and yellow below.
inline engine::Picture fourColours(int width, int height) {
  constexpr unsigned char colours[4][4] = {{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}, {255, 255, 0, 255}};
  engine::Picture picture{width, height, std::vector<unsigned char>(size_t{4} * width * height)};
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      std::memcpy(&picture.pixels[(size_t{1} * y * width + x) * 4], colours[2 * (y >= height / 2) + (x >= width / 2)],
                  4);
  return picture;
}

/// Returns the first letter of the nearest pure colour, such as 'r', 'y', 'w' or 'k' for black, and '-' where the
/// picture is clear. `x` and `y` run from 0 to 1.
inline char colourAt(const engine::Picture& picture, double x, double y) {
  const unsigned char* pixel =
      &picture.pixels[(size_t(y * picture.height) * picture.width + size_t(x * picture.width)) * 4];
  return pixel[3] == 0 ? '-' : "krgybmcw"[(pixel[0] > 127) + 2 * (pixel[1] > 127) + 4 * (pixel[2] > 127)];
}

/// Returns the colours at four points around the middle in reading order: "rgby" for `fourColours`.
inline std::string quarters(const engine::Picture& picture, double reach = 0.2) {
  const double near = 0.5 - reach, far = 0.5 + reach;
  return {colourAt(picture, near, near), colourAt(picture, far, near), colourAt(picture, near, far),
          colourAt(picture, far, far)};
}

/// The flags are those of `tjCompress2`.
inline void writeJpeg(const std::string& path, const engine::Picture& picture, char exifOrientation = 1,
                      int flags = 0) {
  const tjhandle writer = tjInitCompress();
  unsigned char* bytes = nullptr;
  unsigned long size = 0;
  tjCompress2(writer, picture.pixels.data(), picture.width, 0, picture.height, TJPF_RGBA, &bytes, &size, TJSAMP_420, 92,
              flags);
  std::string file(reinterpret_cast<char*>(bytes), size);
  tjFree(bytes);
  tjDestroy(writer);

  using namespace std::string_literals;
  // An APP1 segment with a big-endian TIFF directory of one entry, the orientation.
  file.insert(2, "\xff\xe1\0\x22"s + "Exif\0\0MM\0\x2a\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0"s + exifOrientation +
                     std::string(6, 0));
  std::ofstream(path, std::ios::binary) << file;
}
