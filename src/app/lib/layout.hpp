#pragma once
// Places in a grid, in reading order, page after page to the right.

#include <optional>
#include <vector>

#include "engine/core/geometry.hpp"

namespace app::layout {

struct Boundary {
  engine::Bounds page;
  int row = 1, column = 1;
  std::optional<double> moveW = {};  // from page to page; none: the screen's width
};

/// The centre of a cell, and nine tenths of its size.
struct Position {
  double x, y, width, height;
};

std::vector<Position> layoutSetting(const Boundary&, int numObjects);

}  // namespace app::layout
