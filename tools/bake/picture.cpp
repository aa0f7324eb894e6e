/*
 * Provides the pixel work on float planes, float pictures and cairo surfaces. fromSurface turns a
 * surface into a Picture, which cropped, trimmed and halved then copy into new ones without
 * changing their source. blur and mirror work in place instead. Where a piece is cut out, `left`
 * and `top` record its position, so that it can be laid back in the same spot.
 */
#include "picture.hpp"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace bake {
namespace {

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
    // The running sum holds 2 * radius + 1 values. Each step adds the one that enters and drops
    // the one that leaves, so the cost per pixel does not grow with the radius.
    for (int i = -radius; i <= radius; i++) sum += in[inside(i, width)];
    for (int x = 0; x < width; x++) {
      out[x] = sum * share;
      sum += in[inside(x + radius + 1, width)] - in[inside(x - radius, width)];
    }
  }
  // One sum for each column lets this pass go row by row too. It reads from `across`, so `plane`
  // can be overwritten.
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

// The stride counts bytes and may exceed four times the width, so the step to the row comes before
// the cast.
uint32_t* rowOf(cairo_surface_t* surface, int y) {
  return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface) +
                                     size_t(y) * cairo_image_surface_get_stride(surface));
}

}  // namespace

void Plane::add(const Plane& other, float share) {
  for (size_t i = 0; i < values.size(); i++) values[i] += share * other.values[i];
}

// Three boxes of radius r have a joint variance of r * (r + 1), which is set equal to sigma
// squared and solved: a sigma of 4 gives 3.53, rounded to 4. Below a sigma of about .87 the radius
// is 0 and the plane stays unchanged.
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
  // The picture's own offset is added, so a crop of a crop still refers to the first canvas.
  out.left = picture.left + area.left;
  out.top = picture.top + area.top;
  for (int y = 0; y < out.height; y++) std::copy_n(picture.at(area.left, area.top + y), out.width * 4, out.at(0, y));
  return out;
}

Picture trimmed(const Picture& picture, int margin) {
  int left = picture.width, top = picture.height, right = -1, bottom = -1;
  for (int y = 0; y < picture.height; y++)
    for (int x = 0; x < picture.width; x++) {
      // Very faint paint does not count: an alpha of 5 / 255 is passed over, 6 / 255 is not.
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
      // At an odd size the last pixel stands in for its lacking neighbour: a width of 5 gives 3,
      // and the third column uses column 4 twice.
      const int right = std::min(2 * x + 1, picture.width - 1), below = std::min(2 * y + 1, picture.height - 1);
      for (int c = 0; c < 4; c++)
        out.at(x, y)[c] = (picture.at(2 * x, 2 * y)[c] + picture.at(right, 2 * y)[c] + picture.at(2 * x, below)[c] +
                           picture.at(right, below)[c]) /
                          4;
    }
  return out;
}

Picture fromSurface(cairo_surface_t* surface) {
  return fromSurface(surface, {0, 0, cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface)});
}

Picture fromSurface(cairo_surface_t* surface, Area area) {
  // The shifts apply to the whole 32-bit word, whatever its byte order. ARGB32 is premultiplied
  // already, so dividing by 255 is enough.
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
  // Cairo must be told that its pixels were changed directly, or it may go on using old ones.
  cairo_surface_mark_dirty(surface);
}

std::optional<Area> paintedArea(cairo_surface_t* surface) {
  cairo_surface_flush(surface);
  const int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
  std::optional<Area> area;
  for (int y = 0; y < height; y++) {
    const uint32_t* row = rowOf(surface, y);
    // A clear pixel is 0, so even the faintest paint counts here. The search from the right needs
    // no bound, because the row is known to have paint.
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
