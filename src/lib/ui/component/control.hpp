#pragma once
// What cranks, sliders and steering wheels share: they follow one finger and tell a game what it did.

#include "lib/system/callback.hpp"
#include "lib/system/touch_manager.hpp"
#include "lib/ui/component.hpp"

namespace lib {

/// Each control fills in what it knows.
struct ControlEvent : engine::TouchEvent {
  double value = 0;
  double deltaTime = 0;                       // ms
  double deltaAngle = 0, deltaArcLength = 0;  // joystick
  double deltaDistance = 0;                   // sliders, in the coordinates of the thumb's parent
  int level = 0;                              // slider stick
  int direction = 0;                          // steer: -1, 0 or 1
};

class Control : public Component {
 public:
  void enable() override { listening_ = listenTo(region()); }
  void disable() override;
  bool touch(engine::TouchEvent&) final;

 protected:
  /// `touchRegion` takes the touches; none: the target.
  Control(engine::DisplayObject& target, std::shared_ptr<engine::DisplayObject> touchRegion,
          Callback<ControlEvent&> onControl)
      : Component(target), onControl_(std::move(onControl)), touchRegion_(std::move(touchRegion)) {}

  virtual void onBegan(ControlEvent&) {}
  virtual void onMoved(ControlEvent&) = 0;
  virtual void onEnded(ControlEvent&) {}
  /// ms since the finger came down, or since the last call.
  double lap(const ControlEvent& event) { return event.time - std::exchange(lastTime_, event.time); }

  Callback<ControlEvent&> onControl_;
  Grip grip_;

 private:
  engine::DisplayObject& region() const { return touchRegion_ ? *touchRegion_ : target(); }

  std::shared_ptr<engine::DisplayObject> touchRegion_;
  double lastTime_ = 0;
};

}  // namespace lib
