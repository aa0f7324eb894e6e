#include "app/painting/drawing_finger.hpp"

#include "engine/run.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace drawing_finger {

constexpr double restTime = 300;  // ms
constexpr double tremble = 60;    // units

}  // namespace drawing_finger

void DrawingFinger::begin(engine::Point at) {
  start_ = at;
  since_ = engine::run().now;
  hasMoved_ = false;
}

void DrawingFinger::move(engine::Point to) { hasMoved_ |= lib::distance(start_, to) > drawing_finger::tremble; }

bool DrawingFinger::yieldsTo(const engine::TouchEvent& other) const {
  using namespace drawing_finger;
  if (hasMoved_ || engine::run().now - since_ < restTime) return false;
  const double way = lib::distance({other.xStart, other.yStart}, other.point());
  return other.phase == engine::TouchPhase::began || (other.phase == engine::TouchPhase::moved && way > tremble);
}

}  // namespace app
