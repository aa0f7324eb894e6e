/*
 * Turns the touches of one finger into stamps. `touch` feeds the finger's points to the stroke,
 * and the places that come back go through `drawMeshPoints` as one mesh to `paint`, where a
 * subclass keeps them. A nonzero `finger_` marks a stroke in progress, and `endStroke` is the one
 * way out of it.
 */
#include "app/lib/graphics/base_canvas.hpp"

#include <array>

#include "app/lib/graphics/canvas_utility.hpp"
#include "engine/run.hpp"

namespace app {

using engine::Point;
using engine::TouchPhase;

BaseCanvas::BaseCanvas(double width, double height) : size_{width, height} {
  auto area = add<engine::Rectangle>(0, 0, width, height);  // what the finger finds
  area->setVisible(false);
  area->setHitTestable(true);
  listen<engine::TouchEvent>([this](engine::TouchEvent& event) { return touch(event); });
}

bool BaseCanvas::touch(engine::TouchEvent& event) {
  if (!drawable_ || !brush_) return false;
  if (finger_ && finger_ != event.id) return true;  // a second finger, or the ball of the hand
  const Point at{event.x, event.y};
  if (event.phase == TouchPhase::ended || event.phase == TouchPhase::cancelled) {
    if (!finger_) return false;
    // A tap too short for a stamp leaves one where the finger lifts; a cancelled touch leaves
    // none.
    if (!stamped_ && event.phase == TouchPhase::ended) drawMeshElement(at);
    endStroke();
    return true;
  }

  // A move can open a stroke too. It then runs on into the block below with the same point, so its
  // first `Draw` is (0, 0).
  if (!finger_) {
    if (!isInside(at)) return false;
    finger_ = event.id;
    engine::run().touches->setFocus(*this, finger_);
    stroke_.begin(last_ = at);
    stamped_ = false;
    onDrawBegan();
    dispatch(DrawBegan{});
  }
  if (event.phase == TouchPhase::moved) {
    stroke_.add(at);
    if (const auto places = stroke_.take(brush_->getDistance()); !places.empty()) {
      stamped_ = true;
      drawMeshPoints(places);
    }
    const Point way = at - std::exchange(last_, at);
    dispatch(Draw{way.x, way.y});
  }
  return true;
}

void BaseCanvas::setDrawable(bool drawable) {
  drawable_ = drawable;
  if (!drawable) endStroke();
}

void BaseCanvas::endStroke() {
  if (!finger_) return;
  // The finger is forgotten before the handlers run, so a handler that calls `endStroke` or
  // `setDrawable(false)` returns at once instead of ending the stroke twice.
  engine::run().touches->clearFocus(std::exchange(finger_, 0));
  stroke_.clear();
  onDrawRelease();
  dispatch(DrawRelease{});
}

void BaseCanvas::drawMeshElement(Point at) { drawMeshPoints(std::array{at}); }

void BaseCanvas::drawMeshPoints(std::span<const Point> points) {
  // The inverse matrix also shrinks or grows the squares: on a canvas shown at scale 2, a stamp of
  // size 30 is 15 canvas units wide, so it keeps its size on the screen.
  if (auto stamps = createMeshFromPoints(points, *brush_, toContentMatrix().inverse())) paint(stamps);
}

}  // namespace app
