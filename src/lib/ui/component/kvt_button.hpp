#pragma once
// A button for one finger at a time, which a blocker can take away. In tap mode it lets a wandering finger go, so that
// a paged grid below takes it over.
//
//   Component::add<KVTButton>(*cell, {.onRelease = [this] { choose(); }, .tap = true});

#include "lib/system/callback.hpp"
#include "lib/system/touch_manager.hpp"
#include "lib/ui/button/base_button.hpp"

namespace lib {

class KVTButton : public BaseButton {
 public:
  static constexpr std::string_view name = "kvt_button";
  struct Options {
    Callback<engine::TouchEvent&> onPress = {}, onRelease = {};
    Callback<engine::TouchEvent&> onEvent = {};  // of fingers that pass by; not in tap mode
    double overScale = 0.96;
    /// Counts as inside, in place of the target's box. In tap mode it lies about where the finger came down.
    std::optional<engine::Size> region = {};
    bool tap = false;
    Filter filter = {};
  };
  KVTButton(engine::DisplayObject& target, Options);

  void enable() override;
  /// A held button lets go, without a release.
  void disable() override;
  bool touch(engine::TouchEvent&) override;

 private:
  void onBeaten() override { letGo(); }
  bool counts(engine::Point) const;
  void letGo();

  const Options options_;
  Grip grip_;
  engine::Point startOffset_;  // from the target's origin, on the screen
};

}  // namespace lib
