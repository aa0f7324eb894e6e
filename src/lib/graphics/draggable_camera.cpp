#include "lib/graphics/draggable_camera.hpp"

#include <algorithm>
#include <limits>

#include "lib/graphics/display_ext.hpp"
#include "lib/touch/draggable.hpp"

namespace lib {

DraggableCamera::DraggableCamera(engine::Group& view, engine::Group& world, engine::Point start, CameraScope scope)
    : Camera(view), focus_(newTouchArea(*world.parent(), engine::Bounds::around({}, {world.width(), world.height()}))) {
  focus_->setPosition(start);
  const auto move = [focus = focus_.get(), scope](DragEvent& drag) {
    const engine::Point to = focus->position() - engine::Point{drag.dx, drag.dy};
    constexpr double far = std::numeric_limits<double>::infinity();
    focus->setPosition(std::clamp(to.x, scope.left.value_or(-far), scope.right.value_or(far)),
                       std::clamp(to.y, scope.up.value_or(-far), scope.down.value_or(far)));
  };
  Component::add<Draggable>(*focus_, {.onMoved = move, .autoMove = false});
  setFocus(*focus_);
}

}  // namespace lib
