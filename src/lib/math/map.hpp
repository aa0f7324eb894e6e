#pragma once
// A grid of tiles over a display object, with a number for each tile. It moves, turns and scales with the object.
//
//   Map map(*board, {}, {400, 400}, {40, 40});
//   map.setValueInMapCoordinate(map.getMapCoordinateInPosition(touch.point()), 1);

#include <optional>
#include <vector>

#include "engine/display/object.hpp"

namespace lib {

class Map {
 public:
  /// Rows count from the top and columns from the left, both from 1.
  struct Tile {
    int row, column;
    friend bool operator==(Tile, Tile) = default;
  };

  /// The sizes are in the object's units. The tiles cover at least the map's size, around its centre. The object must
  /// outlive the map. All numbers are 0 at first.
  Map(const engine::DisplayObject& coordinate, engine::Point centre, engine::Size map, engine::Size tile);
  int rows() const { return rows_; }
  int columns() const { return columns_; }

  const engine::DisplayObject& getCoordinateSystem() const { return *coordinate_; }
  void setCoordinateSystem(const engine::DisplayObject& coordinate) { coordinate_ = &coordinate; }

  /// Returns the tile under a point in content coordinates, which may lie outside the map. A point on an edge belongs
  /// to the tile above it or left of it.
  Tile getMapCoordinateInPosition(engine::Point content) const;
  // These return the middle of a tile, in the object's and in content coordinates.
  engine::Point getLocalPositionInMapCoordinate(Tile) const;
  engine::Point getPositionInMapCoordinate(Tile tile) const {
    return coordinate_->toContent(getLocalPositionInMapCoordinate(tile));
  }

  /// Returns the place of a tile in a list of all rows, or nothing for a tile outside the map.
  std::optional<size_t> getIndexInMapCoordinate(Tile) const;
  /// Returns nothing for a tile outside the map.
  std::optional<double> getValueInMapCoordinate(Tile) const;
  /// Returns false for a tile outside the map, where nothing can be set.
  bool setValueInMapCoordinate(Tile, double);
  /// Sets every number to 0.
  void reset() { data_.assign(data_.size(), 0); }

 private:
  const engine::DisplayObject* coordinate_;
  engine::Size tile_;
  int rows_, columns_;
  engine::Point corner_;  // the top left one
  std::vector<double> data_;
};

}  // namespace lib
