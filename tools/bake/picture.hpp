#pragma once

#include <cairo.h>

#include <cstdint>
#include <memory>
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
  /// Adds a plane of the same size, multiplied by `share`.
  void add(const Plane& other, float share);
};

/// What lies beyond the edge of a plane: the edge's own values, or the opposite side.
enum class Edge { clamp, wrap };

/// Applies a Gaussian blur. `sigma` is in pixels.
void blur(Plane& plane, float sigma, Edge edge = Edge::clamp);

/// Pixels of red, green, blue and alpha from 0 to 1, with premultiplied alpha. `left` and `top` are its place on the
/// canvas that it was cut from.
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

  /// Returns the area with a margin around it, as far as a picture of that size has room for one.
  Area grown(int margin, int width, int height) const;
};

Picture cropped(const Picture& picture, Area area);
/// Returns the part of a picture that has paint, with a margin around it. Throws when it has none.
Picture trimmed(const Picture& picture, int margin);
/// Returns the picture at half its width and height, rounded up.
Picture halved(const Picture& picture);

using Surface = std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)>;
using Pen = std::unique_ptr<cairo_t, decltype(&cairo_destroy)>;

// These take a cairo image surface of the format ARGB32.
Picture fromSurface(cairo_surface_t* surface);
Picture fromSurface(cairo_surface_t* surface, Area area);
/// Swaps left and right.
void mirror(cairo_surface_t* surface);
/// Returns the box around a surface's paint, or nothing for an empty surface.
std::optional<Area> paintedArea(cairo_surface_t* surface);

}  // namespace bake
