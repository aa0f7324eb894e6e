#pragma once
// A steering wheel: it turns about 70 degrees each way, tells how far from -1 to 1, and springs back when let go.

#include "lib/system/transition_manager.hpp"
#include "lib/ui/component/control.hpp"

namespace lib {

class Steer : public Control {
 public:
  static constexpr std::string_view name = "steer";
  struct Options {
    std::shared_ptr<engine::DisplayObject> touchRegion = {}, base = {};  // none: the target
    double initAngle = 0;                                                // halfway between the limits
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
