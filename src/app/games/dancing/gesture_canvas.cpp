#include "app/games/dancing/gesture_canvas.hpp"

namespace app::dancing {

GestureCanvas::GestureCanvas(double width, double height) : BaseCanvas(width, height) {
  setBrush(std::make_shared<BaseBrush>());
  brush()->loadPreset(brushPreset("brushGesture"));
}

void GestureCanvas::drawMeshPoints(std::span<const engine::Point> points) {
  constexpr size_t enoughPoints = 200;  // a longer stroke is judged by its beginning
  if (gesturePoints_.size() < enoughPoints) gesturePoints_.insert(gesturePoints_.end(), points.begin(), points.end());
}

}  // namespace app::dancing
