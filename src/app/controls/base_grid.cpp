#include "app/controls/base_grid.hpp"

#include <cmath>

#include "engine/display/shapes.hpp"

namespace app {

BaseGrid::Cell BaseGrid::gridInPosition(engine::Point point) const {
  const auto index = [](double cells) { return static_cast<int>(cells < 0 ? std::floor(cells) : std::ceil(cells)); };
  return {index((point.y - centre_.y) / cellSize_.height), index((point.x - centre_.x) / cellSize_.width)};
}

engine::Point BaseGrid::getGridPosition(Cell cell) const {
  const auto middle = [](int index) { return index == 0 ? 0 : index - std::copysign(0.5, index); };
  return centre_ + engine::Point{middle(cell.column) * cellSize_.width, middle(cell.row) * cellSize_.height};
}

std::vector<BaseGrid::Cell> BaseGrid::getRegion(Cell cell, int radius) {
  std::vector<Cell> region;
  for (int row = cell.row - radius; row <= cell.row + radius; ++row)
    for (int column = cell.column - radius; column <= cell.column + radius; ++column) region.push_back({row, column});
  return region;
}

void BaseGrid::debugDraw(engine::Group& parent, engine::Size box) const {
  constexpr double thickness = 1.5;
  const auto addLine = [&](engine::Point offset, double width, double height) {
    parent.add<engine::Rectangle>(centre_.x + offset.x, centre_.y + offset.y, width, height)->setColor({0, 0, 0, 0.1f});
  };
  const auto rows = static_cast<int>(box.height / 2 / cellSize_.height);
  const auto columns = static_cast<int>(box.width / 2 / cellSize_.width);
  for (int row = -rows; row <= rows; ++row) addLine({0, row * cellSize_.height}, box.width, thickness);
  for (int column = -columns; column <= columns; ++column)
    addLine({column * cellSize_.width, 0}, thickness, box.height);
}

}  // namespace app
