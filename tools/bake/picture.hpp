#pragma once

#include <cairo.h>

#include <cstdint>
#include <filesystem>
#include <optional>
#include <vector>

namespace bake {

/// One channel of a picture.
struct Plane {
  int width, height;
  std::vector<float> values;

  Plane(int width, int height) : width(width), height(height), values(size_t(width) * height) {}
  float* row(int y) { return &values[size_t(y) * width]; }
  const float* row(int y) const { return &values[size_t(y) * width]; }
  float& at(int x, int y) { return row(y)[x]; }
  float at(int x, int y) const { return row(y)[x]; }
  void add(const Plane& other, float share);
};

/// Softens a plane. Beyond its edges it goes on as at the edge, or starts again at the other side.
void blur(Plane& plane, float sigma, bool wrap = false);

/// Red, green, blue and alpha from 0 to 1, colours multiplied by alpha. `left` and `top` are its place on a larger one.
struct Picture {
  int width = 0, height = 0, left = 0, top = 0;
  std::vector<float> values;

  Picture() = default;
  Picture(int width, int height) : width(width), height(height), values(size_t(width) * height * 4) {}
  float* at(int x, int y) { return &values[(size_t(y) * width + x) * 4]; }
  const float* at(int x, int y) const { return &values[(size_t(y) * width + x) * 4]; }
};

/// A part of a picture, in pixels; `right` and `bottom` lie just outside.
struct Area {
  int left, top, right, bottom;

  /// With a margin, as far as a picture of that size has room for it.
  Area grown(int margin, int width, int height) const;
};

Picture cropped(const Picture& picture, Area area);
/// The part of a picture that has paint, with a margin around it.
Picture trimmed(const Picture& picture, int margin);
Picture halved(const Picture& picture);

/// PNG or JPEG, by the ending of the name. Throws when the file cannot be written.
void save(const Picture& picture, const std::filesystem::path& file);

/// What is drawn on a cairo image surface of the format ARGB32.
Picture fromSurface(cairo_surface_t* surface);
Picture fromSurface(cairo_surface_t* surface, Area area);
/// Left becomes right.
void mirror(cairo_surface_t* surface);
/// Where a surface has paint, if anywhere.
std::optional<Area> paintedArea(cairo_surface_t* surface);

}  // namespace bake
