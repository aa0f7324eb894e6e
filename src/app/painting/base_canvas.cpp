#include "app/painting/base_canvas.hpp"

#include <array>
#include <utility>

#include "app/painting/canvas_utility.hpp"
#include "engine/run.hpp"
#include "lib/graphics/display_ext.hpp"

namespace app {

using engine::Point;
using engine::TouchPhase;

BaseCanvas::BaseCanvas(double width, double height) : size_{width, height} {
  lib::newTouchArea(*this, engine::Bounds::around({}, size_));
  listen<engine::TouchEvent>([this](engine::TouchEvent& event) { return touch(event); });
}

bool BaseCanvas::touch(engine::TouchEvent& event) {
  if (!drawable_ || !brush_) return false;
  auto& touches = *engine::run().touches;
  const Point at{event.x, event.y};
  const bool isOtherFinger = finger_ && event.id && event.id != finger_;  // the id 0 cancels every finger
  if (isOtherFinger) {
    // A second finger, or the ball of the hand, paints nothing. It takes over only if the first one has lost its focus.
    if (touches.focus(finger_) == this) return isInside(at);
    endStroke();
  }
  if (event.phase == TouchPhase::ended || event.phase == TouchPhase::cancelled) {
    if (!finger_) return false;
    if (event.phase == TouchPhase::ended)
      finishStroke(at);
    else
      endStroke();
    return true;
  }
  if (!finger_) {
    if (!isInside(at)) return false;
    finger_ = event.id;
    touches.setFocus(*this, finger_);
    beginStroke(at);
  }
  if (event.phase == TouchPhase::moved) continueStroke(at);
  return true;
}

void BaseCanvas::setDrawable(bool drawable) {
  drawable_ = drawable;
  if (!drawable) endStroke();
}

void BaseCanvas::beginStroke(Point at) {
  last_ = at;
  stroke_.begin(at);
  stroking_ = true;
  stamped_ = false;
  onDrawBegan();
  dispatch(DrawBegan{});
}

void BaseCanvas::continueStroke(Point to) {
  if (!stroking_) return;
  const Point way = to - std::exchange(last_, to);
  stroke_.add(to);
  if (const auto places = stroke_.take(brush_->getDistance()); !places.empty()) {
    stamped_ = true;
    drawMeshPoints(places);
  }
  if (stroking_) dispatch(Draw{way.x, way.y});  // the stamps may have ended it
}

void BaseCanvas::finishStroke(Point at) {
  if (stroking_ && !stamped_) drawMeshElement(at);
  endStroke();
}

void BaseCanvas::endStroke() {
  if (!std::exchange(stroking_, false)) return;
  auto& touches = *engine::run().touches;
  if (touches.focus(finger_) == this) touches.clearFocus(finger_);
  finger_ = 0;
  onDrawRelease();
  dispatch(DrawRelease{});
}

void BaseCanvas::drawMeshElement(Point at) { drawMeshPoints(std::array{at}); }

void BaseCanvas::drawMeshPoints(std::span<const Point> points) {
  if (auto stamps = createMeshFromPoints(points, *brush_, toContentMatrix().inverse())) paint(stamps);
}

}  // namespace app
