#pragma once
// Lays cells out in a grid, in reading order. When a page is full, the next one begins to its right.

#include <optional>
#include <vector>

#include "engine/core/geometry.hpp"

namespace app::layout {

struct Boundary {
  engine::Bounds page;               // the box that the cells of the first page fill
  int row = 1, column = 1;           // the numbers of rows and columns on a page
  std::optional<double> moveW = {};  // the distance from one page to the next; if unset, the screen's width
};

/// The centre of a cell, and nine tenths of its size.
struct Position {
  double x, y, width, height;
};

/// Returns the cells of the first `numObjects` objects.
std::vector<Position> layoutSetting(const Boundary&, int numObjects);

}  // namespace app::layout
