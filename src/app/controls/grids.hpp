#pragma once
// Divides a box into equal cells, numbered from 1 row by row. `BaseGrid` is the one without an end.
//
//   const Grids grid({0, 0, 300, 200}, {50, 50});
//   if (const auto* cell = grid.gridInPos(finger)) mark(cell->id);

#include <array>
#include <optional>
#include <vector>

#include "engine/display/object.hpp"

namespace app {

class Grids {
 public:
  struct Cell {
    int id, row, column;  // all from 1
    engine::Point centre;
    /// Its corners relative to the region's centre: left bottom, left top, right top, right bottom.
    std::array<engine::Point, 4> shape;
  };

  /// The last row and column may reach beyond the region.
  Grids(const engine::Bounds& region, engine::Size cellSize);

  int row() const { return rows_; }
  int column() const { return columns_; }
  const std::vector<Cell>& cells() const { return cells_; }

  // These return null for a cell that does not exist.
  const Cell* gridInIdx(int row, int column) const;
  const Cell* gridInId(int id) const;
  /// A point on a line between cells belongs to the cell above it or to its left, so one on the region's top or left
  /// edge lies in none.
  const Cell* gridInPos(engine::Point) const;
  /// Returns the cells around a cell, itself included, row by row: those that something of the width `size` in its
  /// middle may touch, and one more to each side.
  std::vector<Cell> getNeighbor(int row, int column, double size) const;

  /// For developers: draws the lines between the cells.
  void draw(engine::Group&) const;

 private:
  engine::Bounds region_;
  engine::Size cellSize_;
  int rows_, columns_;
  std::vector<Cell> cells_;
};

/// A fan of equal triangles around a point. The first one begins to the right of it, and the others follow clockwise.
struct Fan {
  engine::Point centre;
  double radius;
  int sectors;
};
/// Tells whether a sector has none of the objects in it and lies well away from at least one. Without any object it is
/// false.
bool check(const Fan&, const std::vector<engine::Point>& objects);
/// Returns the number of the sector that holds each object, from 1, or 0 for one outside the fan.
std::vector<int> check2(const Fan&, const std::vector<engine::Point>& objects);

}  // namespace app
