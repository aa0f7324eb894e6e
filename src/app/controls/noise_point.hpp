#pragma once
// The noise of an old television over the screen, with a bright line now and then.

#include "engine/display/shapes.hpp"

namespace app {

class NoisePoint : public engine::Group {
 public:
  NoisePoint();

 protected:
  void onRemove() override { frames_.cancel(); }

 private:
  void step(double now);

  std::shared_ptr<engine::Image> noise_;
  std::shared_ptr<engine::Rectangle> line_;
  double nextSwap_ = 0, nextLine_ = 0, lineEnds_ = 0;  // ms of the frame clock
  engine::ScopedSubscription frames_;
};

}  // namespace app
