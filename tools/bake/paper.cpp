/*
 * Makes flat coloured shapes look like cut paper and stacks them. A Roll builds its noise fields
 * once, from fixed seeds. Its cut and cutTile first displace the sheet's pixels by the stray
 * fields and then shade them with the grain, an order that lets the rim follow the displaced
 * outline. lay puts a sheet on a picture, its shadow first. Colours are premultiplied throughout,
 * so shading must not raise a channel above alpha.
 */
#include "paper.hpp"

#include <algorithm>
#include <cmath>
#include <random>

namespace bake {
namespace {

/// Shifts and scales the values to a mean of 0 and a standard deviation of 1.
void normalise(Plane& plane) {
  double mean = 0, square = 0;
  for (float v : plane.values) mean += v;
  mean /= double(plane.values.size());
  for (float v : plane.values) square += (v - mean) * (v - mean);
  // The tiny addend prevents a division by zero when all values are equal.
  const double deviation = std::sqrt(square / double(plane.values.size())) + 1e-9;
  for (float& v : plane.values) v = float((v - mean) / deviation);
}

/// Returns seamless noise whose spots are about `sigma` pixels in radius.
Plane noise(int size, float sigma, uint32_t seed) {
  std::mt19937 random(seed);
  Plane plane(size, size);
  for (float& v : plane.values) v = float(random() & 0xffff);
  // Blurring across the edges keeps the noise seamless. It also narrows the spread of the values,
  // which normalise restores.
  blur(plane, sigma, Edge::wrap);
  normalise(plane);
  return plane;
}

/// Returns a seamless height field of short curved hairs, which are raised or pressed in.
Plane fibres(int size, uint32_t seed) {
  std::mt19937 random(seed);
  auto unit = [&] { return float(random() & 0xffffff) / 16777216.f; };
  auto wrap = [&](int i) { return (i % size + size) % size; };
  Plane plane(size, size);
  for (int i = 0; i < size * size / 200; i++) {
    float x = unit() * float(size), y = unit() * float(size), angle = unit() * 6.283f;
    const float bend = (unit() - .5f) * .045f, length = 14 + 40 * unit(), sign = unit() < .5f ? -1.f : 1.f;
    // The sine lets a hair rise from 0 to its full height halfway and sink back, so its ends make
    // no step. Each point shares its height among the four nearest pixels, wrapped at the edges.
    for (float t = 0; t < length; t += .5f) {
      const int left = int(std::floor(x)), top = int(std::floor(y));
      const float fx = x - float(left), fy = y - float(top), height = sign * std::sin(3.1416f * t / length);
      for (int j = 0; j < 2; j++)
        for (int k = 0; k < 2; k++)
          plane.at(wrap(left + k), wrap(top + j)) += height * (k ? fx : 1 - fx) * (j ? fy : 1 - fy);
      angle += bend;
      x += .5f * std::cos(angle);
      y += .5f * std::sin(angle);
    }
  }
  normalise(plane);
  return plane;
}

/// Writes the four channels of a picture at a point between its pixels into `out`.
void interpolate(const Picture& picture, float x, float y, Edge edge, float* out) {
  // Wrapping adds `count` just once, so `i` must not lie below -count.
  const auto inside = [&](int i, int count) {
    return edge == Edge::wrap ? (i + count) % count : std::clamp(i, 0, count - 1);
  };
  const int column = int(std::floor(x)), line = int(std::floor(y));
  const float fx = x - float(column), fy = y - float(line);
  std::fill_n(out, 4, 0.f);
  for (int j = 0; j < 2; j++)
    for (int i = 0; i < 2; i++) {
      const float share = (i ? fx : 1 - fx) * (j ? fy : 1 - fy);
      const float* in = picture.at(inside(column + i, picture.width), inside(line + j, picture.height));
      for (int c = 0; c < 4; c++) out[c] += share * in[c];
    }
}

// The shadow is the sheet's alpha, moved right and down and then blurred. A lift of 1 at a unit of
// 2 moves it 3 pixels right and 8 down, with a blur of 8.4. The sheet's whole box must lie within
// `below`, as no index is checked here.
void castShadow(Picture& below, const Picture& sheet, float lift, float unit, Shadow falls) {
  constexpr float colour[3] = {.20f, .09f, .05f};  // a warm brown, never black
  Plane shadow(sheet.width, sheet.height);
  const int right = int(std::lround(1.6f * lift * unit)), down = int(std::lround(4 * lift * unit));
  for (int y = 0; y < sheet.height; y++)
    for (int x = 0; x < sheet.width; x++)
      shadow.at(x, y) =
          sheet.at(std::clamp(x - right, 0, sheet.width - 1), std::clamp(y - down, 0, sheet.height - 1))[3];
  blur(shadow, 4.2f * lift * unit);
  for (int y = 0; y < sheet.height; y++)
    for (int x = 0; x < sheet.width; x++) {
      float* out = below.at(x + sheet.left, y + sheet.top);
      const float dark = .42f * shadow.at(x, y), room = falls == Shadow::everywhere ? 1 : out[3];
      // With onSheets the brown is scaled by the alpha already there, so a clear pixel stays
      // clear. With everywhere, a clear pixel in full shadow gets an alpha of .42 and a red of .2
      // * .42 = .084.
      for (int c = 0; c < 3; c++) out[c] = out[c] * (1 - dark) + colour[c] * dark * room;
      if (falls == Shadow::everywhere) out[3] = out[3] * (1 - dark) + dark;
    }
}

}  // namespace

Roll::Roll(int size) : size_(size), grain_(size, size), strayX_(noise(size, 26, 11)), strayY_(noise(size, 26, 12)) {
  Plane height(size, size), lit(size, size);
  const Plane hairs = fibres(size, 7);
  height.add(noise(size, .7f, 1), .35f);
  height.add(noise(size, 1.6f, 2), .7f);
  height.add(noise(size, 4, 3), .8f);
  height.add(hairs, .55f);
  // A slope that rises to the lower right faces the light, so the difference between the two
  // diagonal neighbours serves as its brightness. The remainders carry it across the seam.
  for (int y = 0; y < size; y++)
    for (int x = 0; x < size; x++)  // the light comes from the upper left
      lit.at(x, y) =
          height.at((x + 1) % size, (y + 1) % size) - height.at((x + size - 1) % size, (y + size - 1) % size);
  normalise(lit);
  grain_.add(lit, .030f);
  grain_.add(hairs, .012f);
  grain_.add(noise(size, 40, 5), .008f);
  grain_.add(noise(size, .5f, 6), .006f);
  strayX_.add(noise(size, 7, 13), .28f);
  strayY_.add(noise(size, 7, 14), .28f);
}

void Roll::cut(Picture& sheet, const Finish& finish, float unit, uint32_t seed) const {
  // With a size of 512, seed 1000 gives x = 488 and y = 1.
  const Place place{int(seed % uint32_t(size_)), int(seed / uint32_t(size_)) % size_};
  wobble(sheet, finish, unit, place, Edge::clamp);
  shade(sheet, finish, unit, place);
}

void Roll::cutTile(Picture& sheet, const Finish& finish, float unit) const {
  wobble(sheet, finish, unit, {}, Edge::wrap);
  shade(sheet, finish, unit, {});
}

// `x` and `y` must not be negative, since int() cuts towards 0. The mask acts as a remainder only
// for a power of two: with 512, the neighbour of column 511 is 512 & 511 = 0.
inline float Roll::sample(const Plane& field, Place place, float x, float y) const {
  const int column = int(x), line = int(y);
  const float fx = x - float(column), fy = y - float(line);
  const int wrap = size_ - 1;
  const int x0 = (column + place.x) & wrap, x1 = (x0 + 1) & wrap, y0 = (line + place.y) & wrap, y1 = (y0 + 1) & wrap;
  return (field.at(x0, y0) * (1 - fx) + field.at(x1, y0) * fx) * (1 - fy) +
         (field.at(x0, y1) * (1 - fx) + field.at(x1, y1) * fx) * fy;
}

void Roll::wobble(Picture& sheet, const Finish& finish, float unit, Place place, Edge edge) const {
  if (finish.cut <= 0) return;
  // The fields are read in screen units and the reach grows with the unit, so a drawing at twice
  // the size keeps the same outline.
  const float perPixel = 1 / unit, reach = 1.9f * finish.cut * unit;
  const auto stray = [&](const Plane& field, int x, int y) {
    return sample(field, place, float(x + sheet.left) * perPixel, float(y + sheet.top) * perPixel);
  };

  // The mean displacement is taken off, so that the sheet as a whole stays where it was drawn.
  float meanX = 0, meanY = 0, mass = 1e-6f;
  // A sample of every fourth pixel each way will do, as the stray fields change slowly. The small
  // start value of `mass` avoids 0 / 0 on an empty sheet.
  for (int y = 0; y < sheet.height; y += 4)
    for (int x = 0; x < sheet.width; x += 4) {
      const float alpha = sheet.at(x, y)[3];
      if (alpha == 0) continue;
      meanX += alpha * stray(strayX_, x, y);
      meanY += alpha * stray(strayY_, x, y);
      mass += alpha;
    }
  meanX /= mass;
  meanY /= mass;

  // The loop overwrites the sheet, so it must read from a copy. Each target pixel fetches its
  // colour from a displaced point, which leaves no holes.
  const Picture drawn = sheet;
  for (int y = 0; y < sheet.height; y++)
    for (int x = 0; x < sheet.width; x++)
      interpolate(drawn, float(x) + (stray(strayX_, x, y) - meanX) * reach,
                  float(y) + (stray(strayY_, x, y) - meanY) * reach, edge, sheet.at(x, y));
}

void Roll::shade(Picture& sheet, const Finish& finish, float unit, Place place) const {
  const float perPixel = 1 / unit, left = float(sheet.left), top = float(sheet.top);
  Plane alpha(sheet.width, sheet.height);
  if (finish.rim > 0) {
    for (int y = 0; y < sheet.height; y++)
      for (int x = 0; x < sheet.width; x++) alpha.at(x, y) = sheet.at(x, y)[3];
    blur(alpha, .9f * unit + .3f);
  }
  // The step is at least 1, or a small unit such as .4 would round to 0 and the rim would vanish.
  const int step = std::max(1, int(std::lround(1.1f * unit)));
  for (int y = 0; y < sheet.height; y++)
    for (int x = 0; x < sheet.width; x++) {
      float* out = sheet.at(x, y);
      if (out[3] <= 0) continue;
      auto soft = [&](int i, int j) {
        return alpha.at(std::clamp(i, 0, sheet.width - 1), std::clamp(j, 0, sheet.height - 1));
      };
      const float edge = finish.rim * (soft(x + step, y + step) - soft(x - step, y - step));  // above 0 where it is lit
      float rough = sample(grain_, place, (float(x) + left) * perPixel, (float(y) + top) * perPixel);
      // The second sample takes one field pixel per sheet pixel. The factors roughly keep the
      // spread, as the root of .49 + .36 is .92.
      if (unit > 1.5f)  // large drawings are also seen close up
        rough = .7f * rough + .6f * sample(grain_, place, float(x) + left, float(y) + top);
      // An edge of -.5 leaves .83 of the brightness, while +.5 adds .085 to each colour of an
      // opaque pixel.
      const float brightness = (1 + finish.grain * rough) * (edge < 0 ? 1 + .34f * edge : 1);
      const float light = edge > 0 ? .17f * edge * out[3] : 0;
      for (int c = 0; c < 3; c++) out[c] = std::clamp(out[c] * brightness + light, 0.f, out[3]);
    }
}

void lay(Picture& below, const Picture& sheet, const Finish& finish, float unit, Shadow shadow) {
  if (finish.lift > 0) castShadow(below, sheet, finish.lift, unit, shadow);
  for (int y = 0; y < sheet.height; y++)
    for (int x = 0; x < sheet.width; x++) {
      float* out = below.at(x + sheet.left, y + sheet.top);
      const float* in = sheet.at(x, y);
      // With premultiplied colours the sheet is simply added to what it lets through: an alpha of
      // .25 keeps .75 of the picture below.
      for (int c = 0; c < 4; c++) out[c] = in[c] + out[c] * (1 - in[3]);
    }
}

}  // namespace bake
