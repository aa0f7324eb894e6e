#pragma once
// A game's lever: the target is dragged along a line and tells its place from 0 to 1. Disabled, it forgets its
// listener.

#include "lib/system/transition_manager.hpp"
#include "lib/ui/component/control.hpp"

namespace lib {

class Slider : public Control {
 public:
  static constexpr std::string_view name = "slider";
  struct Options {
    engine::Bounds region = {};  // in the coordinates of the target's parent; upright when it has no width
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

/// One with notches: it tells only a change of notch, and springs into the nearest one when it is let go.
class SliderStick : public Slider {
 public:
  static constexpr std::string_view name = "slider_stick";
  struct Options {
    engine::Bounds region = {};
    int level = 1;  // steps from end to end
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
