#include "lib/touch/draggable.hpp"

namespace lib {

bool Draggable::touch(engine::TouchEvent& event) {
  using enum engine::TouchPhase;
  DragEvent drag{event};
  drag.target = &target();
  if (event.phase == began) {
    if (options_.touchCheck && !options_.touchCheck(event)) return false;
    grip_.take(target(), event);
    options_.onBegan(drag);
  } else if (!grip_.follows(event)) {
    return false;
  } else if (event.phase == moved) {
    const engine::Point step = grip_.step(event, *target().parent());
    if (options_.autoMove) target().translate(step.x, step.y);
    drag.dx = step.x;
    drag.dy = step.y;
    options_.onMoved(drag);
  } else if (event.phase == ended) {
    options_.onEnded(drag);
  } else {
    options_.onCancelled(drag);
  }
  return true;
}

}  // namespace lib
