#pragma once
// Detects a tap on something that lies in a scrolling view. It never takes the finger, so the view still scrolls. Once
// the view has moved the target too far, the tap is cancelled.
//
//   Component::add<Tap>(*pen, {.onTapEnded = [this](Tap& tap) { choose(tap.target()); }});

#include <vector>

#include "lib/core/callback.hpp"
#include "lib/time/timer_manager.hpp"
#include "lib/touch/component.hpp"

namespace lib {

class Tap : public Component {
 public:
  static constexpr std::string_view name = "tap";
  struct Options {
    /// Each `onTapBegan` is followed by one of the other two, unless the target is removed.
    Callback<Tap&> onTapBegan = {}, onTapEnded = {}, onTapCancelled = {};
    /// A tap ends when the target moves by more than half of this size on the screen.
    engine::Size region = {60, 60};
  };
  Tap(engine::DisplayObject& target, Options);

  enum Signal { SIG_ON_TAP_BEGAN, SIG_ON_TAP_ENDED, SIG_ON_TAP_CANCELLED };
  /// Adds a listener to those of the options.
  engine::Subscription sigRegister(Signal, Callback<Tap&>);
  bool touch(engine::TouchEvent&) override;

  // The target gets no events of a touch that a view holds, so the view must report its end through one of these.
  /// Reports that the finger has lifted.
  static void touchEnded(engine::TouchId id) { decideAll(id, engine::TouchPhase::ended); }
  /// Reports that the touch was cancelled or has become something else, such as a drag.
  static void touchLost(engine::TouchId id) { decideAll(id, engine::TouchPhase::cancelled); }

 private:
  struct Press {
    engine::TouchId id;
    engine::Point offset;       // where the finger came down, relative to the target's origin
    engine::Point finger;       // the same in content coordinates
    engine::TimerRef watching;  // checks every frame whether the press can still become a tap
  };
  static void decideAll(engine::TouchId, engine::TouchPhase end);
  /// Ends the press of this finger, if there is one, and calls back. `end` is `ended` or `cancelled`.
  void decide(engine::TouchId, engine::TouchPhase end);
  bool staysNear(const Press&) const;

  void emit(Signal);

  const engine::Size region_;
  engine::Events signals_;
  std::vector<Press> presses_;
  TimerManager timers_;
};

}  // namespace lib
