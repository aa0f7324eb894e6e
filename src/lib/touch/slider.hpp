#pragma once
// A game's lever. The target, its thumb, is dragged along a line and reports its position from 0 (left or top) to 1.
// Disabling the component drops its callback for good.

#include "lib/time/transition_manager.hpp"
#include "lib/touch/control.hpp"

namespace lib {

class Slider : public Control {
 public:
  static constexpr std::string_view name = "slider";
  struct Options {
    /// The range of the thumb in its parent's coordinates. It is required; one without width makes a vertical slider.
    engine::Bounds region = {};
    Callback<ControlEvent&> onControl = {};
  };
  Slider(engine::DisplayObject& target, Options);
  void disable() override;

 protected:
  void onMoved(ControlEvent&) override;
  /// Moves the thumb and fills in the event.
  void slide(ControlEvent&);
  bool upright() const { return region_.xMin == region_.xMax; }

  const engine::Bounds region_;
};

/// A slider with notches. It reports only when the nearest notch changes, and springs into that notch when it is let
/// go.
class SliderStick : public Slider {
 public:
  static constexpr std::string_view name = "slider_stick";
  struct Options {
    engine::Bounds region = {};
    int level = 1;  // the number of steps from end to end, which is one less than the number of notches
    Callback<ControlEvent&> onControl = {};
  };
  SliderStick(engine::DisplayObject& target, Options options)
      : Slider(target, {options.region, options.onControl}), maxLevel_(options.level) {}
  void disable() override;

 private:
  void onBegan(ControlEvent&) override { transitions_.cancelAll(); }
  void onMoved(ControlEvent&) override;
  void onEnded(ControlEvent&) override;

  const int maxLevel_;
  int level_ = 0;
  TransitionManager transitions_;
};

}  // namespace lib
