#include "app/screens/editor/cut/free_cut.hpp"

#include <algorithm>

#include "app/character/draw_config.hpp"
#include "app/painting/material.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace free_cut {

constexpr double smallestArea = 625;  // of a piece, in square units

/// Returns how far the edge of a piece may lie from a cut line of this length. A small round eye stays round.
double toleranceFor(size_t length) { return std::clamp(static_cast<double>(length) / 500, 1.5, 5.0); }

// A loop looks closed when its slits touch, or when the finger lifts from a gap that it was hiding.
constexpr double gapWhileCutting = 12, gapAtLift = 40;

/// The tip's touch area. Even in a corner of the screen it reaches out from under the button there.
constexpr double tipTouchSize = 380;

}  // namespace free_cut

using engine::Point;

FreeCut::FreeCut(const std::string& paperName, const FreeCutOptions& options)
    : CutSheet(options.box.value_or(lib::app().screen.bounds())) {
  paper_ = add<engine::Rectangle>(box_.centre().x, box_.centre().y, box_.width(), box_.height());
  changeMaterial(paperName);
  slit_ = add<Slit>(box_, options.brush.value_or(cutBrush()));
  hint_ = lib::app().images->newImageRect(*this, "assets/images/scene/draw/cut_hint.png");
  hint_->name = "hint";
  hint_->setPosition(box_.centre() + Point{60, 50});
  createCutTip(*paper_, free_cut::tipTouchSize);
  setDrawable(options.brush.has_value());
}

void FreeCut::changeMaterial(const std::string& paperName) {
  materialName_ = paperName;
  setMaterial(*paper_, DrawConfig::getTexturePath(paperName), box_);
}

void FreeCut::beginStroke(Point at) {
  if (line_) return;
  line_.emplace(at);
  slit_->draw(line_->points());
  hint_->setVisible(false);
}

void FreeCut::dropLine() {
  hint_->setVisible(true);
  slit_->wipeAll();
  line_.reset();
}

FreeCut::Piece FreeCut::closeAtLift() { return closeGap(free_cut::gapAtLift); }

FreeCut::Piece FreeCut::cutTo(Point target) {
  size_t drawn = line_->points().size();
  std::vector<Point> wiped;
  Piece piece;
  while (!piece && line_->stepTowards(target)) {
    if (const auto start = line_->loopStart()) {
      piece = closeLoop(*start);
      if (piece) break;
      std::ranges::copy(line_->removeLoop(*start), std::back_inserter(wiped));
      drawn = std::min(drawn, *start + 1);
    } else if (line_->enteredCell()) {
      piece = closeGap(free_cut::gapWhileCutting);
    }
  }
  const std::span points(line_->points());
  slit_->wipe(wiped, points.first(drawn));
  slit_->draw(points.subspan(drawn));
  return piece;
}

FreeCut::Piece FreeCut::closeLoop(size_t start) const {
  // Straightening can make the sides of a narrow bay cross. Such a piece keeps more of its corners.
  for (const double tolerance : {free_cut::toleranceFor(line_->points().size() - start), 1.0, 0.25}) {
    auto corners = line_->getClosedPolygon(start, tolerance);
    if (lib::Polygon(corners).area() < free_cut::smallestArea) continue;
    if (Piece piece = CutoffObjectFree::create({{.material = materialName_}, std::move(corners)})) return piece;
  }
  return nullptr;
}

FreeCut::Piece FreeCut::closeGap(double reach) const {
  const auto start = line_->nearlyClosedLoopStart(reach);
  if (!start) return nullptr;
  // The gap must be much narrower than the loop is on average, or the two sides of a spike would count as closed.
  const auto& points = line_->points();
  double area = 0;
  for (size_t i = *start + 1; i < points.size(); ++i)
    area += lib::det(points[i - 1] - points[*start], points[i] - points[*start]) / 2;
  const double gap = lib::distance(points[*start], points.back());
  const auto length = static_cast<double>(points.size() - *start);
  return std::abs(area) >= gap * length ? closeLoop(*start) : nullptr;
}

}  // namespace app
