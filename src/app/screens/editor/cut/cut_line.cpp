#include "app/screens/editor/cut/cut_line.hpp"

#include <cmath>

#include "engine/graphics/outline.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace cut_line {

constexpr double cellSize = 8;
constexpr size_t shortestLoop = 90;  // in points: the way around the smallest piece

}  // namespace cut_line

using engine::Point;

CutLine::Cell CutLine::cellOf(Point point) {
  return {static_cast<int>(std::floor(point.x / cut_line::cellSize)),
          static_cast<int>(std::floor(point.y / cut_line::cellSize))};
}

void CutLine::append(Point point) {
  const auto [latest, isNew] = latestInCell_.try_emplace(cellOf(point).key());
  earlierInCell_.push_back(isNew ? std::nullopt : std::optional(latest->second));
  latest->second = points_.size();
  points_.push_back(point);
}

bool CutLine::stepTowards(Point target) {
  const Point end = points_.back();
  const double way = lib::distance(end, target);
  if (way < 1) return false;
  Point next = end + (target - end) * (1 / way);
  // Two lines could cross on a corner of the grid without sharing a cell, so a step never changes row and column.
  if (cellOf(next).column != cellOf(end).column && cellOf(next).row != cellOf(end).row) next.y = end.y;
  append(next);
  return true;
}

bool CutLine::enteredCell() const { return points_.size() > 1 && earlierInCell_.back() != points_.size() - 2; }

std::optional<size_t> CutLine::loopStart() const { return enteredCell() ? earlierInCell_.back() : std::nullopt; }

std::optional<size_t> CutLine::nearlyClosedLoopStart(double reach) const {
  const Point end = points_.back();
  const Cell first = cellOf(end - Point{reach, reach});
  const Cell last = cellOf(end + Point{reach, reach});
  std::optional<size_t> nearest;
  double smallestGap = reach;
  for (int row = first.row; row <= last.row; ++row)
    for (int column = first.column; column <= last.column; ++column) {
      const auto found = latestInCell_.find(Cell{column, row}.key());
      if (found == latestInCell_.end()) continue;
      for (std::optional index = found->second; index; index = earlierInCell_[*index]) {
        const double gap = lib::distance(points_[*index], end);
        if (*index + cut_line::shortestLoop > points_.size() || gap > smallestGap) continue;
        smallestGap = gap;
        nearest = index;
      }
    }
  return nearest;
}

std::vector<Point> CutLine::getClosedPolygon(size_t start, double tolerance) const {
  std::vector<Point> corners;
  for (const Point point : std::span(points_).subspan(start + 1))
    if (corners.empty() || cellOf(point) != cellOf(corners.back())) corners.push_back(point);
  return engine::simplify(corners, tolerance);
}

std::vector<Point> CutLine::removeLoop(size_t start) {
  std::vector<Point> removed;
  while (points_.size() > start + 1) {
    const std::int64_t cell = cellOf(points_.back()).key();
    if (earlierInCell_.back())
      latestInCell_[cell] = *earlierInCell_.back();
    else
      latestInCell_.erase(cell);
    removed.push_back(points_.back());
    points_.pop_back();
    earlierInCell_.pop_back();
  }
  while (stepTowards(removed.front())) continue;  // inside one cell, so it closes no loop
  return removed;
}

}  // namespace app
