#pragma once
// An invisible canvas that turns each stroke of a finger into a gesture.
//
//   canvas->listen<GestureCanvas::OnGesture>([](auto& event) { if (event.gesture) dance(*event.gesture); });

#include <vector>

#include "app/painting/base_canvas.hpp"
#include "lib/touch/gesture.hpp"

namespace app::dancing {

class GestureCanvas : public BaseCanvas {
 public:
  /// Dispatched whenever a stroke ends or is cancelled.
  struct OnGesture {
    std::optional<lib::Gesture> gesture;  // nothing for a tap or a very short stroke
  };

  /// It is centred on its origin.
  GestureCanvas(double width, double height);

 private:
  void drawMeshElement(engine::Point) override {}
  void drawMeshPoints(std::span<const engine::Point>) override;
  void onDrawBegan(engine::Point) override { gesturePoints_.clear(); }
  void onDrawRelease(engine::Point) override { dispatch(OnGesture{lib::checkGesture(gesturePoints_)}); }

  std::vector<engine::Point> gesturePoints_;  // smoothed, 20 units apart
};

}  // namespace app::dancing
