#include "lib/touch/control.hpp"

namespace lib {

void Control::disable() {
  Component::disable();
  grip_.release();
}

bool Control::touch(engine::TouchEvent& touch) {
  ControlEvent event{touch};
  if (event.phase == engine::TouchPhase::began) {
    grip_.take(region(), event);
    lastTime_ = event.time;
    onBegan(event);
    return true;
  }
  if (!grip_.follows(event)) return false;
  if (event.phase == engine::TouchPhase::moved)
    onMoved(event);
  else
    onEnded(event);
  return true;
}

}  // namespace lib
