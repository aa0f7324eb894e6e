#pragma once
// An endless grid of equal cells around a centre. Rows count along y and columns along x, outwards from the two centre
// lines: the cells beside a line are 1 and -1, and only a point exactly on the line has the index 0.
//
//   const BaseGrid grid({0, 0}, {8, 8});
//   for (const auto cell : BaseGrid::getRegion(grid.gridInPosition(finger), 2)) visited.insert(cell);

#include <compare>
#include <vector>

#include "engine/display/object.hpp"

namespace app {

class BaseGrid {
 public:
  /// Identifies a cell, and can be the key of a map.
  struct Cell {
    int row, column;
    friend auto operator<=>(Cell, Cell) = default;
  };

  BaseGrid(engine::Point centre, engine::Size cellSize) : centre_(centre), cellSize_(cellSize) {}

  /// Returns the cell of a point. A point on a boundary belongs to the cell nearer the centre.
  Cell gridInPosition(engine::Point) const;
  /// Returns the middle of a cell.
  engine::Point getGridPosition(Cell) const;
  /// Returns the cells within `radius` rows and columns of a cell, row by row, those with the index 0 included.
  static std::vector<Cell> getRegion(Cell, int radius);

  /// For developers: adds the boundaries that cross a box of that size around the centre to `parent`, as faint lines.
  void debugDraw(engine::Group& parent, engine::Size box) const;

 private:
  engine::Point centre_;
  engine::Size cellSize_;
};

}  // namespace app
