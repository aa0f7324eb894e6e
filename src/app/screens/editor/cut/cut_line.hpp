#pragma once
// The line that the scissors have cut, as points about one unit apart. It notices in constant time when it comes back
// onto itself, because it remembers which cells of a grid it has passed.
//
//   while (line.stepTowards(finger))
//     if (const auto start = line.loopStart()) line.removeLoop(*start);
//
// A caller that removes every loop, as above, keeps a line that never crosses itself.

#include <cstdint>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/core/geometry.hpp"

namespace app {

class CutLine {
 public:
  explicit CutLine(engine::Point start) { append(start); }

  /// Returns the points from the start on. There is always at least one.
  const std::vector<engine::Point>& points() const { return points_; }

  /// Adds one point on the way to a target. Returns false when the line has arrived there.
  bool stepTowards(engine::Point target);
  /// Whether the last point is the first one in its cell since the line came from another cell.
  bool enteredCell() const;
  /// Returns the index of an earlier point when the last step has led back into that point's cell.
  std::optional<size_t> loopStart() const;
  /// Returns the index of the nearest point within `reach` units of the line's end that lies far enough back for a
  /// loop.
  std::optional<size_t> nearlyClosedLoopStart(double reach) const;

  /// Returns the corners of the loop from a point to the line's end, at most `tolerance` units off the line.
  std::vector<engine::Point> getClosedPolygon(size_t start, double tolerance) const;
  /// Replaces the loop that `loopStart` found by the straight way to the line's end. Returns the points that went.
  std::vector<engine::Point> removeLoop(size_t start);

 private:
  struct Cell {
    int column, row;
    friend bool operator==(Cell, Cell) = default;
    std::int64_t key() const { return column * (std::int64_t{1} << 32) + row; }
  };
  static Cell cellOf(engine::Point);
  void append(engine::Point);

  std::vector<engine::Point> points_;
  // The points of each cell form a linked list of indices, from the latest back to the first.
  std::unordered_map<std::int64_t, size_t> latestInCell_;  // by the cell's key
  std::vector<std::optional<size_t>> earlierInCell_;       // by the point's index
};

}  // namespace app
