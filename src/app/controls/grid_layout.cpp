#include "app/controls/grid_layout.hpp"

#include "lib/app.hpp"

namespace app::layout {

std::vector<Position> layoutSetting(const Boundary& grid, int numObjects) {
  const double width = grid.page.width() / grid.column, height = grid.page.height() / grid.row;
  const double pageStep = grid.moveW.value_or(lib::app().screen.rw);
  std::vector<Position> positions;
  for (int i = 0; i < numObjects; ++i) {
    const int column = i % grid.column, row = i / grid.column % grid.row, page = i / (grid.column * grid.row);
    positions.push_back({page * pageStep + grid.page.xMin + (column + 0.5) * width,
                         grid.page.yMin + (row + 0.5) * height, 0.9 * width, 0.9 * height});
  }
  return positions;
}

}  // namespace app::layout
