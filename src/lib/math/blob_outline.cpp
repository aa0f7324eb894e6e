/*
 * Follows a blob's edge from corner to corner of its pixels with the solid side on the left hand,
 * choosing each step by the four pixels around the corner.
 */
#include "lib/math/blob_outline.hpp"

#include <algorithm>

namespace lib {

using engine::Point;

std::vector<Point> getBlobOutlinePoints(const std::vector<bool>& mask, int width) {
  const int first = static_cast<int>(std::ranges::find(mask, true) - mask.begin());
  const int count = static_cast<int>(mask.size());
  if (first == count) return {};
  const auto solid = [&](int x, int y) {
    return x >= 0 && x < width && y >= 0 && y * width + x < count && mask[y * width + x];
  };
  constexpr Point none{}, up{0, -1}, left{-1, 0}, down{0, 1}, right{1, 0};
  // No solid pixel comes before this one, so its top left corner touches no other and is passed
  // just once, which ends the loop.
  const Point start(first % width, first / width);
  std::vector<Point> outline;
  Point at = start, step;
  do {
    const int x = static_cast<int>(at.x), y = static_cast<int>(at.y);
    const int around = solid(x - 1, y - 1) + 2 * solid(x, y - 1) + 4 * solid(x - 1, y) + 8 * solid(x, y);
    // Where two pixels touch at a corner, the way goes on around the same one.
    const Point atTouch6 = step == up ? left : right, atTouch9 = step == right ? up : down;
    const Point steps[] = {none, up,       right, right, left, up, atTouch6, right,
                           down, atTouch9, down,  down,  left, up, left,     none};
    // Around a lone pixel at (2, 1) the index is 8, 2, 1 and 4: down, right, up, left.
    step = steps[around];
    at = at + step;
    outline.push_back(at);
  } while (at != start);
  return outline;
}

}  // namespace lib
