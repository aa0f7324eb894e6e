#pragma once
// A button that tells any number of listeners. Every press ends with exactly one of release, ensure and cancel. With
// several fingers on it, the first to lift ends the press.
//
//   auto& button = Component::add<Button>(*door, {.onRelease = [this] { open(); }});
//   button.sigRegister(Button::SIG_ON_PRESS, [this] { sndMgr->tap(); });

#include <vector>

#include "lib/system/callback.hpp"
#include "lib/ui/button/base_button.hpp"

namespace lib {

class Button : public BaseButton {
 public:
  static constexpr std::string_view name = "button";
  enum Signal {
    SIG_ON_PRESS,
    SIG_ON_RELEASE,  // the finger lifts inside
    SIG_ENSURE,      // outside, or after another button's release
    SIG_CANCEL,
    SIG_PRESS_VIEW,  // it begins to look pressed
    SIG_RELEASE_VIEW,
  };
  using Listener = Callback<engine::TouchEvent&>;

  struct Options {
    Listener onPress = {}, onRelease = {}, ensure = {}, onCancel = {};
    double overScale = 0.96;
    std::optional<engine::Size> region = {};  // counts as inside, in place of the target's box
    Filter filter = {};
  };
  Button(engine::DisplayObject& target, Options);

  engine::Subscription sigRegister(Signal, Listener);
  /// As if a finger had done it.
  void sigEmit(Signal, engine::TouchEvent = {});

  bool touch(engine::TouchEvent&) override;

 private:
  void show(bool pressed, const engine::TouchEvent&);
  void end(const engine::TouchEvent&);

  engine::Events signals_;
  std::vector<engine::TouchId> fingers_;
};

}  // namespace lib
