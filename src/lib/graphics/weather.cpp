#include "lib/graphics/weather.hpp"

#include "engine/run.hpp"

namespace lib {

void Weather::pause() {
  field_->setVisible(false);
  falling_.cancel();
}

void Weather::resume() {
  if (removed() || falling_.active()) return;
  field_->setVisible(true);
  falling_ = engine::run().events.listen<engine::FrameEvent>([this](auto& frame) { fall(frame.delta); });
}

}  // namespace lib
