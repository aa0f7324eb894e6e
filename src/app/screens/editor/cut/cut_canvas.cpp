#include "app/screens/editor/cut/cut_canvas.hpp"

#include <algorithm>
#include <utility>

#include "app/painting/canvas_utility.hpp"
#include "engine/graphics/outline.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace cut_canvas {

constexpr double cellSize = 32, tipSize = 210, tipReach = 180;
constexpr double searchReach = 64;  // how far around the line's end a crossing is searched
constexpr double tolerance = 1;     // how far the edge of a piece may lie from the line

}  // namespace cut_canvas

using engine::Point;

CutCanvas::CutCanvas(double width, double height, std::string paperName, const std::optional<BaseBrush>& brush)
    : CutSheet(engine::Bounds::around({}, {width, height})),
      paperName_(std::move(paperName)),
      brush_(brush.value_or(cutBrush())),
      texture_(engine::run().textures->makeCanvas(width, height, lib::app().screen.ratio)),
      grid_({}, {cut_canvas::cellSize, cut_canvas::cellSize}) {
  createCutTip(*lib::newTouchArea(*this, box_), cut_canvas::tipSize, cut_canvas::tipReach);
  setDrawable(brush.has_value());
}

void CutCanvas::beginStroke(Point at) {
  target_ = at;
  stroke_.begin(at);
  stroke_.add(at);  // or the curve would begin half a move away
  if (cutPoints_.empty()) onDrawStep({&at, 1});
}

CutCanvas::Piece CutCanvas::cutTo(Point target) {
  target_ = target;
  stroke_.add(target);
  return onDrawStep(stroke_.take(brush_.getDistance()));
}

void CutCanvas::dropLine() {
  cutPoints_.clear();
  pointsInCell_.clear();
  texture_->renderAnew();
  dispatch(CanvasInvalidate{});
}

std::optional<CutCanvas::Loop> CutCanvas::onDraw(Point point) {
  const size_t index = cutPoints_.size();
  const BaseGrid::Cell cell = grid_.gridInPosition(point);
  auto& inCell = pointsInCell_[cell];
  const bool cameBack = !inCell.empty() && grid_.gridInPosition(cutPoints_.back()) != cell;
  cutPoints_.push_back(point);
  inCell.push_back(index);
  if (cameBack) return Loop{inCell.front(), index};
  return findCrossing();
}

std::optional<CutCanvas::Loop> CutCanvas::findCrossing() const {
  if (cutPoints_.size() < 4) return {};
  const size_t last = cutPoints_.size() - 1;
  const Point end = cutPoints_[last], reach{cut_canvas::searchReach, cut_canvas::searchReach};
  const BaseGrid::Cell from = grid_.gridInPosition(end - reach), to = grid_.gridInPosition(end + reach);
  std::optional<Loop> loop;
  for (int row = from.row; row <= to.row; ++row)
    for (int column = from.column; column <= to.column; ++column) {
      const auto found = pointsInCell_.find({row, column});
      if (found == pointsInCell_.end()) continue;
      for (const size_t index : found->second) {
        if (index + 3 > last || (loop && loop->first <= index + 1)) continue;
        const auto at = lib::findIntersection(cutPoints_[last - 1], end, cutPoints_[index], cutPoints_[index + 1]);
        if (at) loop = Loop{index + 1, last - 1, at};
      }
    }
  return loop;
}

CutCanvas::Piece CutCanvas::onDrawStep(std::span<const Point> points) {
  if (points.empty()) return nullptr;
  stamp(points);
  std::vector<Loop> useless;
  for (const Point point : points) {
    const auto loop = onDraw(point);
    if (!loop) continue;
    if (isActuallyComplete(*loop))
      if (Piece piece = CutoffObjectFree::create({{.material = paperName_}, getClosedPolygon(*loop)})) return piece;
    useless.push_back(*loop);
  }
  if (!useless.empty()) deleteUselessCutPoints(useless);
  return nullptr;
}

bool CutCanvas::isActuallyComplete(const Loop& loop) const {
  const auto near = BaseGrid::getRegion(grid_.gridInPosition(cutPoints_[loop.last]), 2);
  return std::any_of(cutPoints_.begin() + loop.first, cutPoints_.begin() + loop.last + 1,
                     [&](Point point) { return std::ranges::count(near, grid_.gridInPosition(point)) == 0; });
}

std::vector<Point> CutCanvas::getClosedPolygon(const Loop& loop) const {
  std::vector<Point> corners(cutPoints_.begin() + loop.first, cutPoints_.begin() + loop.last + 1);
  if (loop.crossing) corners.push_back(*loop.crossing);
  if (lib::distance(corners.front(), corners.back()) < cut_canvas::tolerance) corners.pop_back();
  for (Point& corner : corners) corner = toContent(corner);
  return engine::simplify(corners, cut_canvas::tolerance);
}

void CutCanvas::deleteUselessCutPoints(const std::vector<Loop>& loops) {
  const auto line = std::exchange(cutPoints_, {});
  pointsInCell_.clear();
  for (size_t i = 0; i < line.size(); ++i) {
    if (std::ranges::any_of(loops, [i](const Loop& loop) { return loop.first <= i && i <= loop.last; })) continue;
    pointsInCell_[grid_.gridInPosition(line[i])].push_back(cutPoints_.size());
    cutPoints_.push_back(line[i]);
  }
  texture_->renderAnew();
  stamp(cutPoints_);
  stroke_.begin(lineEnd());
  stroke_.add(lineEnd());
}

void CutCanvas::stamp(std::span<const Point> points) {
  if (const auto stamps = createMeshFromPoints(points, brush_)) texture_->draw(stamps);
  dispatch(CanvasInvalidate{});
}

}  // namespace app
