#pragma once
// A button with any number of listeners. Every press ends with exactly one of the signals release, ensure and cancel.
// With several fingers on the button, the first one to lift ends the press. The others do nothing until they lift.
//
//   auto& button = Component::add<Button>(*door, {.onRelease = [this] { open(); }});
//   button.sigRegister(Button::SIG_ON_PRESS, [this] { sndMgr->tap(); });

#include <vector>

#include "lib/core/callback.hpp"
#include "lib/touch/base_button.hpp"

namespace lib {

class Button : public BaseButton {
 public:
  static constexpr std::string_view name = "button";
  enum Signal {
    SIG_ON_PRESS,      // a finger comes down
    SIG_ON_RELEASE,    // it lifts inside
    SIG_ENSURE,        // it lifts outside, or after another button was released
    SIG_CANCEL,        // its touch is cancelled, or taken away by a blocker
    SIG_PRESS_VIEW,    // the button begins to look pressed
    SIG_RELEASE_VIEW,  // the button ceases to look pressed
  };
  using Listener = Callback<engine::TouchEvent&>;

  struct Options {
    Listener onPress = {}, onRelease = {}, ensure = {}, onCancel = {};
    double overScale = 0.96;                  // the scale factor while it is pressed
    std::optional<engine::Size> region = {};  // a size on the screen that counts as inside, in place of the target's
    Filter filter = {};
  };
  Button(engine::DisplayObject& target, Options);

  engine::Subscription sigRegister(Signal, Listener);
  /// Calls the listeners of a signal, as a finger would.
  void sigEmit(Signal, engine::TouchEvent = {});

  bool touch(engine::TouchEvent&) override;

 private:
  void show(bool pressed, const engine::TouchEvent&);
  void end(const engine::TouchEvent&);

  engine::Events signals_;
  std::vector<engine::TouchId> fingers_;
};

}  // namespace lib
