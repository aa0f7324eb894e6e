/*
 * Maps points to the tiles of a grid and keeps their numbers in one list, row after row; reading
 * and writing share the range check in `getIndexInMapCoordinate`.
 */
#include "lib/math/map.hpp"

#include <cmath>

namespace lib {

using engine::Point;

// Sizes are rounded up to whole tiles around the centre: a width of 100 with tiles of 30 gives 4
// columns, which stick out by 10 on each side.
Map::Map(const engine::DisplayObject& coordinate, Point centre, engine::Size map, engine::Size tile)
    : coordinate_(&coordinate),
      tile_(tile),
      rows_(static_cast<int>(std::ceil(map.height / tile.height))),
      columns_(static_cast<int>(std::ceil(map.width / tile.width))),
      corner_(centre - Point{columns_ * tile.width / 2, rows_ * tile.height / 2}),
      data_(static_cast<size_t>(rows_) * columns_) {}

Map::Tile Map::getMapCoordinateInPosition(Point content) const {
  const Point at = coordinate_->toLocal(content) - corner_;
  // Rounding up numbers the tiles from 1. A point on the grid's own top or left edge gets 0, which
  // is outside.
  return {static_cast<int>(std::ceil(at.y / tile_.height)), static_cast<int>(std::ceil(at.x / tile_.width))};
}

Point Map::getLocalPositionInMapCoordinate(Tile tile) const {
  return corner_ + Point{(tile.column - 0.5) * tile_.width, (tile.row - 0.5) * tile_.height};
}

std::optional<size_t> Map::getIndexInMapCoordinate(Tile tile) const {
  if (tile.row < 1 || tile.row > rows_ || tile.column < 1 || tile.column > columns_) return {};
  return static_cast<size_t>(tile.row - 1) * columns_ + tile.column - 1;
}

std::optional<double> Map::getValueInMapCoordinate(Tile tile) const {
  const auto index = getIndexInMapCoordinate(tile);
  return index ? std::optional(data_[*index]) : std::nullopt;
}

bool Map::setValueInMapCoordinate(Tile tile, double value) {
  const auto index = getIndexInMapCoordinate(tile);
  if (index) data_[*index] = value;
  return index.has_value();
}

}  // namespace lib
