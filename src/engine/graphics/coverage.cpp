#include "engine/graphics/coverage.hpp"

#include <algorithm>
#include <vector>

namespace engine {
namespace coverage {

// All in pixels.
constexpr int blockSide = 32;            // the core is looked for in whole blocks
constexpr int margin = 8;                // between the core and other blocks, because filtering mixes neighbours
constexpr int smallestCore = 256 * 256;  // its area

/// Columns `left` to `right` and rows `top` to `bottom`, the latter of each excluded.
struct Box {
  int left = 0, top = 0, right = 0, bottom = 0;
  int area() const { return (right - left) * (bottom - top); }
};

unsigned char alphaAt(const Picture& picture, int x, int y) {
  return picture.pixels[(static_cast<size_t>(y) * picture.width + x) * 4 + 3];
}

bool hasClearEdge(const Picture& picture) {
  for (int x = 0; x < picture.width; ++x)
    if (alphaAt(picture, x, 0) || alphaAt(picture, x, picture.height - 1)) return false;
  for (int y = 0; y < picture.height; ++y)
    if (alphaAt(picture, 0, y) || alphaAt(picture, picture.width - 1, y)) return false;
  return true;
}

bool isOpaqueBlock(const Picture& picture, int left, int top) {
  const int right = std::min(left + blockSide, picture.width), bottom = std::min(top + blockSide, picture.height);
  for (int y = top; y < bottom; ++y)
    for (int x = left; x < right; ++x)
      if (alphaAt(picture, x, y) != 255) return false;
  return true;
}

/// Returns the largest box of opaque blocks, in pixels. It may reach beyond the right and the lower edge.
Box largestOpaqueBox(const Picture& picture) {
  Box largest;
  // For each column of blocks, how many opaque pixels reach up from the lower edge of the present row.
  std::vector<int> heights((picture.width + blockSide - 1) / blockSide);
  const int columns = static_cast<int>(heights.size());
  for (int top = 0; top < picture.height; top += blockSide) {
    const int bottom = top + blockSide;
    for (int column = 0; column < columns; ++column)
      heights[column] = isOpaqueBlock(picture, column * blockSide, top) ? heights[column] + blockSide : 0;
    for (int first = 0; first < columns; ++first)
      for (int last = first, height = bottom; last < columns && heights[last] > 0; ++last) {
        height = std::min(height, heights[last]);
        const Box box{first * blockSide, bottom - height, (last + 1) * blockSide, bottom};
        if (box.area() > largest.area()) largest = box;
      }
  }
  return largest;
}

}  // namespace coverage

Coverage coverageOf(const Picture& picture) {
  using coverage::margin;
  const coverage::Box box = coverage::largestOpaqueBox(picture);
  const double width = picture.width, height = picture.height;
  const Bounds core{box.left > 0 ? (box.left + margin) / width : 0, box.top > 0 ? (box.top + margin) / height : 0,
                    box.right < width ? (box.right - margin) / width : 1,
                    box.bottom < height ? (box.bottom - margin) / height : 1};
  Coverage found{.opaque = core.width() == 1 && core.height() == 1, .clearEdge = coverage::hasClearEdge(picture)};
  if (!found.opaque && box.area() >= coverage::smallestCore) found.core = core;
  return found;
}

}  // namespace engine
