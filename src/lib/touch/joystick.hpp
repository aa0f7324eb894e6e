#pragma once
// A crank: the target turns as the finger circles a centre, in steps of at least 5 degrees.

#include "lib/touch/control.hpp"

namespace lib {

class Joystick : public Control {
 public:
  static constexpr std::string_view name = "joystick";
  struct Options {
    std::shared_ptr<engine::DisplayObject> touchRegion = {};  // receives the touches; by default the target
    std::shared_ptr<engine::DisplayObject> base = {};         // required; its origin is the centre
    double radius = 20;                                       // for `ControlEvent::deltaArcLength`
    Callback<ControlEvent&> onControl = {};
  };
  Joystick(engine::DisplayObject& target, Options);

 private:
  void onBegan(ControlEvent&) override;
  void onMoved(ControlEvent&) override;

  std::shared_ptr<engine::DisplayObject> base_;
  double radius_, angle_ = 0;
};

}  // namespace lib
