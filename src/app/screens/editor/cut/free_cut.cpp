#include "app/screens/editor/cut/free_cut.hpp"

#include <algorithm>
#include <utility>

#include "app/character/draw_config.hpp"
#include "app/controls/animation.hpp"
#include "app/painting/material.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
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

engine::Point keepOnSheet(engine::Point point) {
  constexpr double margin = 24;
  const auto& screen = lib::app().screen;
  return {std::clamp(point.x, screen.l + margin, screen.r - margin),
          std::clamp(point.y, screen.t + margin, screen.b - margin)};
}

}  // namespace free_cut

using engine::Point;

FreeCut::FreeCut(const std::string& paperName) {
  const engine::Bounds screen = lib::app().screen.bounds();
  name = "sheet";
  paper_ = add<engine::Rectangle>(screen.centre().x, screen.centre().y, screen.width(), screen.height());
  paper_->listen<engine::TouchEvent>([this](engine::TouchEvent& event) { return firstTouch(event); });
  changeMaterial(paperName);
  slit_ = add<Slit>();
  hint_ = lib::app().images->newImageRect(*this, "assets/images/scene/draw/cut_hint.png");
  hint_->name = "hint";
  hint_->setPosition(screen.centre() + Point{60, 50});
  createCutTip();
}

void FreeCut::createCutTip() {
  tip_ = add<engine::Group>();
  tip_->name = "scissors";
  tip_->setVisible(false);
  lib::newTouchArea(*tip_, engine::Bounds::around({}, {free_cut::tipTouchSize, free_cut::tipTouchSize}));
  lib::app().images->newImageRect(*tip_, "assets/images/scene/draw/tip.png");
  lib::Component::add<lib::Draggable>(*tip_, {.onBegan = [this](lib::DragEvent& drag) { beginStroke(drag.point()); },
                                              .onMoved = [this](lib::DragEvent& drag) { continueStroke(drag); },
                                              .onEnded = [this] { finishStroke(); },
                                              .onCancelled = [this] { endStroke(); },
                                              .touchCheck = [this](auto&) { return drawable_ && !stroking_; },
                                              .autoMove = false});
}

void FreeCut::setDrawable(bool drawable) {
  drawable_ = drawable && !completed_;
  if (!drawable_) lib::Component::get<lib::Draggable>(*tip_)->cancel();
}

void FreeCut::changeMaterial(const std::string& paperName) {
  materialName_ = paperName;
  setMaterial(*paper_, DrawConfig::getTexturePath(paperName), lib::app().screen.bounds());
}

void FreeCut::resetCut() {
  if (completed_) return;
  lib::Component::get<lib::Draggable>(*tip_)->cancel();
  breathing_.cancelAll();
  tip_->setVisible(false);
  hint_->setVisible(true);
  slit_->wipeAll();
  line_.reset();
}

bool FreeCut::firstTouch(const engine::TouchEvent& event) {
  const bool isDown = event.phase == engine::TouchPhase::began || event.phase == engine::TouchPhase::moved;
  if (!drawable_ || line_ || !isDown) return false;
  line_.emplace(free_cut::keepOnSheet(event.point()));
  slit_->draw(line_->points());
  tip_->setPosition(line_->points().back());
  tip_->setVisible(true);
  hint_->setVisible(false);

  engine::TouchEvent handedOver = event;
  handedOver.phase = engine::TouchPhase::began;
  return lib::Component::get<lib::Draggable>(*tip_)->touch(handedOver);
}

void FreeCut::beginStroke(Point finger) {
  breathing_.cancelAll();
  tip_->setScale(1);
  tip_->setAlpha(0.5);
  grabOffset_ = tip_->position() - finger;
  moved_ = false;
  stroking_ = true;
  dispatch(DrawBegan{});
}

void FreeCut::continueStroke(const lib::DragEvent& drag) {
  moved_ = true;
  tip_->setPosition(free_cut::keepOnSheet(drag.point() + grabOffset_));
  dispatch(Draw{drag.dx, drag.dy});
  if (const Piece piece = cutTo(tip_->position())) complete(piece);
}

void FreeCut::finishStroke() {
  if (const Piece piece = moved_ ? closeGap(free_cut::gapAtLift) : nullptr)
    complete(piece);
  else
    endStroke();
}

void FreeCut::endStroke() {
  if (!std::exchange(stroking_, false)) return;
  tip_->setAlpha(1);
  if (!completed_) Animation::breath(*tip_, 800, 0.1, &breathing_);
  dispatch(DrawRelease{});
}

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

void FreeCut::complete(const Piece& piece) {
  completed_ = true;
  endStroke();
  setDrawable(false);
  tip_->setVisible(false);
  dispatch(CutComplete{piece});
}

}  // namespace app
