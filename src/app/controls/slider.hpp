#pragma once
// A thumb on a track, for a value from 0 at the top or left to 1. Until it is moved or set, the thumb stands in the
// middle and the value is 0.
//
//   auto size = view().add<Slider>(Slider::Options{.top = thumbFile, .bottom = trackFile});
//   size->onMove = [this](Slider& slider) { brush_->setSizeScale(slider.value()); };

#include <string>

#include "lib/controls/direction.hpp"
#include "lib/core/callback.hpp"
#include "lib/touch/touch_manager.hpp"

namespace app {

class Slider : public engine::Group {
 public:
  struct Options {
    std::string top, bottom;  // the pictures of the thumb and of the track
    bool isHorizontal = false;
  };
  explicit Slider(const Options&);
  const char* kind() const override { return "slider"; }

  double value() const { return value_; }
  /// Moves the thumb and calls `onMove`, even if the value is the same.
  void setSliderValue(double);

  lib::Callback<Slider&> onPress, onMove, onRelease;
  /// The thumb.
  const std::shared_ptr<engine::Group> top = std::make_shared<engine::Group>();

 protected:
  void onRemove() override { onPress = onMove = onRelease = {}; }

 private:
  bool touch(engine::TouchEvent&);

  const lib::Axis axis_;
  double travel_, value_ = 0, grabOffset_ = 0;
  lib::Grip grip_;
};

}  // namespace app
