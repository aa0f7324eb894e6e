#pragma once
// A steering wheel. It turns about 70 degrees each way and reports its deflection. When it is let go, it springs back
// and reports 0.

#include "lib/time/transition_manager.hpp"
#include "lib/touch/control.hpp"

namespace lib {

class Steer : public Control {
 public:
  static constexpr std::string_view name = "steer";
  struct Options {
    std::shared_ptr<engine::DisplayObject> touchRegion = {};  // receives the touches; by default the target
    std::shared_ptr<engine::DisplayObject> base = {};         // the finger circles its origin; by default the target
    double initAngle = 0;                                     // the rotation halfway between the limits, in degrees
    Callback<ControlEvent&> onControl = {};
  };
  Steer(engine::DisplayObject& target, Options options)
      : Control(target, options.touchRegion, options.onControl), base_(options.base), initAngle_(options.initAngle) {}
  void disable() override;

 private:
  void onBegan(ControlEvent&) override;
  void onMoved(ControlEvent&) override;
  void onEnded(ControlEvent&) override;
  double fingerAngle(const ControlEvent&) const;

  std::shared_ptr<engine::DisplayObject> base_;
  double initAngle_, angle_ = 0;
  TransitionManager transitions_;
};

}  // namespace lib
