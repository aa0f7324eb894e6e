#include "app/controls/grids.hpp"

#include <algorithm>
#include <cmath>

#include "engine/display/shapes.hpp"
#include "engine/run.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace {

using FanSector = std::array<engine::Point, 3>;

FanSector fanSector(const Fan& fan, int number) {
  const auto rim = [&](int ray) {
    return lib::rotateAboutPoint(fan.centre + engine::Point{fan.radius, 0}, fan.centre, 360.0 * ray / fan.sectors);
  };
  return {fan.centre, rim(number - 1), rim(number)};
}

bool isInSector(const FanSector& corners, engine::Point point) {
  const auto [a, b, c] = corners;  // clockwise
  return lib::det(b - a, point - a) >= 0 && lib::det(c - b, point - b) >= 0 && lib::det(a - c, point - c) >= 0;
}

}  // namespace

Grids::Grids(const engine::Bounds& region, engine::Size cellSize)
    : region_(region),
      cellSize_(cellSize),
      rows_(static_cast<int>(std::ceil(region.height() / cellSize.height))),
      columns_(static_cast<int>(std::ceil(region.width() / cellSize.width))) {
  for (int i = 0; i < rows_ * columns_; ++i) {
    const int row = i / columns_, column = i % columns_;
    const engine::Bounds box = engine::Bounds::around(
        {region.xMin + (column + 0.5) * cellSize.width, region.yMin + (row + 0.5) * cellSize.height}, cellSize);
    const engine::Point middle = region.centre();
    const double left = box.xMin - middle.x, right = box.xMax - middle.x;
    const double top = box.yMin - middle.y, bottom = box.yMax - middle.y;
    cells_.push_back(
        {i + 1, row + 1, column + 1, box.centre(), {{{left, bottom}, {left, top}, {right, top}, {right, bottom}}}});
  }
}

const Grids::Cell* Grids::gridInIdx(int row, int column) const {
  const bool exists = row >= 1 && row <= rows_ && column >= 1 && column <= columns_;
  return exists ? &cells_[(row - 1) * columns_ + column - 1] : nullptr;
}

const Grids::Cell* Grids::gridInId(int id) const {
  return id >= 1 && id <= std::ssize(cells_) ? &cells_[id - 1] : nullptr;
}

const Grids::Cell* Grids::gridInPos(engine::Point point) const {
  return gridInIdx(static_cast<int>(std::ceil((point.y - region_.yMin) / cellSize_.height)),
                   static_cast<int>(std::ceil((point.x - region_.xMin) / cellSize_.width)));
}

std::vector<Grids::Cell> Grids::getNeighbor(int row, int column, double size) const {
  const int radius = static_cast<int>(size / cellSize_.width) / 2 + 1;
  std::vector<Cell> neighbours;
  for (const Cell& cell : cells_)
    if (std::abs(cell.row - row) <= radius && std::abs(cell.column - column) <= radius) neighbours.push_back(cell);
  return neighbours;
}

void Grids::draw(engine::Group& parent) const {
  const double thickness = 2 / engine::run().screen.ratio;
  const auto addLine = [&](engine::Point centre, engine::Size size) {
    parent.add<engine::Rectangle>(centre.x, centre.y, size.width, size.height)->setColor({0, 0, 0, 0.5});
  };
  for (int row = 0; row <= rows_; ++row)
    addLine({region_.centre().x, region_.yMin + row * cellSize_.height}, {region_.width(), thickness});
  for (int column = 0; column <= columns_; ++column)
    addLine({region_.xMin + column * cellSize_.width, region_.centre().y}, {thickness, region_.height()});
}

bool check(const Fan& fan, const std::vector<engine::Point>& objects) {
  for (int number = 1; number <= fan.sectors; ++number) {
    const FanSector sector = fanSector(fan, number);
    engine::Bounds box;
    for (const engine::Point corner : sector) box.add(corner);
    const bool isFree = std::ranges::none_of(objects, [&](engine::Point p) { return isInSector(sector, p); });
    if (isFree && !std::ranges::all_of(objects, [&](engine::Point p) { return box.contains(p); })) return true;
  }
  return false;
}

std::vector<int> check2(const Fan& fan, const std::vector<engine::Point>& objects) {
  std::vector<int> numbers(objects.size());
  for (size_t i = 0; i < objects.size(); ++i)
    for (int number = fan.sectors; number >= 1; --number)  // of two that touch, the first one counts
      if (isInSector(fanSector(fan, number), objects[i])) numbers[i] = number;
  return numbers;
}

}  // namespace app
