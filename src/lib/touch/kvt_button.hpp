#pragma once
// A button that one finger at a time can hold; other fingers pass through it. In tap mode it lets go of a finger that
// wanders off, so that a paged grid below can take that finger over.
//
//   Component::add<KVTButton>(*cell, {.onRelease = [this] { choose(); }, .tap = true});

#include "lib/core/callback.hpp"
#include "lib/touch/base_button.hpp"
#include "lib/touch/touch_manager.hpp"

namespace lib {

class KVTButton : public BaseButton {
 public:
  static constexpr std::string_view name = "kvt_button";
  struct Options {
    Callback<engine::TouchEvent&> onPress = {}, onRelease = {};
    Callback<engine::TouchEvent&> onEvent = {};  // a finger passes over the idle button; not called in tap mode
    double overScale = 0.96;                     // the scale factor while it is pressed
    /// A size on the screen that counts as inside, in place of the target's. In tap mode it is centred where the finger
    /// came down, and is 200 by 200 by default. The finger must stay in it both on the screen and on the target, so it
    /// is no tap when another finger swipes the target along, nor when the target slides away.
    std::optional<engine::Size> region = {};
    bool tap = false;  // selects tap mode
    Filter filter = {};
  };
  KVTButton(engine::DisplayObject& target, Options);

  /// Lets go of a finger without calling `onRelease`.
  void disable() override;
  bool touch(engine::TouchEvent&) override;

 private:
  void onBeaten() override { letGo(); }
  /// Tells whether the finger of this event counts as inside.
  bool counts(const engine::TouchEvent&) const;
  void letGo();

  const Options options_;
  Grip grip_;
  engine::Point startOffset_;  // where the finger came down, relative to the target's origin, in content units
};

}  // namespace lib
