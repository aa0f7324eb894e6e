#pragma once
// A tap on something that lies on a scrolling view. It never takes the finger, so the view below scrolls with it; once
// the view has carried the target away from under the finger it is no tap any more.
//
//   Component::add<Tap>(*pen, {.onTapEnded = [this](Tap& tap) { choose(tap.target()); }});

#include <vector>

#include "lib/system/callback.hpp"
#include "lib/system/timer_manager.hpp"
#include "lib/ui/component.hpp"

namespace lib {

class Tap : public Component {
 public:
  static constexpr std::string_view name = "tap";
  struct Options {
    /// Each beginning is followed by one of the other two, unless the target is removed.
    Callback<Tap&> onTapBegan = {}, onTapEnded = {}, onTapCancelled = {};
    engine::Size region = {60, 60};  // about where the finger came down; moves with the target
  };
  Tap(engine::DisplayObject& target, Options options) : Component(target), options_(std::move(options)) {}

  bool touch(engine::TouchEvent&) override;

  // The target hears nothing of a touch that a view holds, so the view tells
  /// that the finger has lifted,
  static void touchEnded(engine::TouchId id) { decideAll(id, true); }
  /// or that it has gone on to something else.
  static void touchLost(engine::TouchId id) { decideAll(id, false); }

 private:
  struct Press {
    engine::TouchId id;
    engine::Point origin;  // of the target, on the screen
    engine::TimerRef watching;
  };
  static void decideAll(engine::TouchId, bool lifted);
  void decide(engine::TouchId, bool lifted);
  bool staysNear(engine::Point origin) const;

  const Options options_;
  std::vector<Press> presses_;
  TimerManager timers_;
};

}  // namespace lib
