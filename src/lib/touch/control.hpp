#pragma once
// The base of a game's controls: `Joystick`, `Slider` and `Steer`. A control follows the latest finger that came down
// on it, and reports to its `onControl` callback.

#include "lib/core/callback.hpp"
#include "lib/touch/component.hpp"
#include "lib/touch/touch_manager.hpp"

namespace lib {

/// A touch with what a control has made of it. Fields that the control does not use are 0.
struct ControlEvent : engine::TouchEvent {
  double value = 0;           // sliders: the position from 0 to 1; steer: the deflection from about -1 to 1
  double deltaTime = 0;       // joystick and sliders: ms since the last step
  double deltaAngle = 0;      // joystick: degrees clockwise since the last step
  double deltaArcLength = 0;  // joystick: the same as a distance on a circle of its radius
  double deltaDistance = 0;   // sliders: the thumb's move since the last step, in its parent's coordinates
  int level = 0;              // slider stick: the nearest notch, from 0
  int direction = 0;          // steer: -1 for left, 0, or 1 for right
};

class Control : public Component {
 public:
  void enable() override { listening_ = listenTo(region()); }
  void disable() override;
  bool touch(engine::TouchEvent&) final;

 protected:
  /// `touchRegion` is the object that receives the touches. If it is null, the target does.
  Control(engine::DisplayObject& target, std::shared_ptr<engine::DisplayObject> touchRegion,
          Callback<ControlEvent&> onControl)
      : Component(target), onControl_(std::move(onControl)), touchRegion_(std::move(touchRegion)) {}

  virtual void onBegan(ControlEvent&) {}
  virtual void onMoved(ControlEvent&) = 0;
  virtual void onEnded(ControlEvent&) {}
  /// Returns the ms since the last call, or for the first call since the finger came down.
  double lap(const ControlEvent& event) { return event.time - std::exchange(lastTime_, event.time); }

  Callback<ControlEvent&> onControl_;
  Grip grip_;

 private:
  engine::DisplayObject& region() const { return touchRegion_ ? *touchRegion_ : target(); }

  std::shared_ptr<engine::DisplayObject> touchRegion_;
  double lastTime_ = 0;
};

}  // namespace lib
