#pragma once
// An owner of sounds, timers, tweens and signals: a scene, a popup, a game. Controls that play a sound or take time are
// given one, and what they start pauses and ends with it.
//
//   context.timerMgr.setTimeout(500, [this] { blink(); });  // the context owns this callback, so it needs no guard
//   Loading::destroy(context.guard([this] { begin(); }));   // the curtain keeps this one, so it does

#include <memory>

#include "engine/core/lifetime.hpp"
#include "lib/logic/signals.hpp"
#include "lib/sound/sound_manager.hpp"
#include "lib/time/timer_manager.hpp"
#include "lib/time/transition_manager.hpp"

namespace lib {

class Context {
 public:
  Context() = default;
  /// A context inside another one, such as that of a level in a game: it pauses, resumes and ends with its parent, and
  /// can also do each alone. The parent may be destroyed first.
  explicit Context(Context& parent);
  Context(const Context&) = delete;
  ~Context() { pauseListeners_.dispatch(Ended{}); }

  std::unique_ptr<SoundManager> sndMgr = std::make_unique<SoundManager>();  // a screen may replace it by a subclass
  TimerManager timerMgr;
  TransitionManager transMgr;
  Signals signals;

  /// Freezes the timers and tweens that exist now. Those that are started during the pause run.
  void pause();
  void resume();
  bool paused() const { return paused_; }
  /// Calls the listener with true at each pause and with false at each resume. It is for things that must freeze with
  /// the context but are neither timers nor tweens.
  engine::Subscription onPauseChanged(std::function<void(bool paused)>);
  /// Calls back in every frame in which the context is not paused, with the ms since the frame before. This ends with
  /// the returned subscription or with the context. It is the way for anything that must stand still behind a popup.
  [[nodiscard]] engine::ScopedSubscription eachFrame(std::function<void(double milliseconds)>) const;
  /// Cancels all timers and tweens, drops all signal listeners and silences all guarded callbacks. The context can then
  /// be used afresh. Destroying it has the same effect.
  void end();

  /// Wraps a callback that somebody else keeps, so that it does nothing once this context has ended.
  template <class F>
  auto guard(F call) const {
    return lifetime_.guard(std::move(call));
  }

 private:
  struct Ended {};

  engine::Lifetime lifetime_;
  engine::Events pauseListeners_;
  bool paused_ = false;
  bool pausedByParent_ = false;
  engine::ScopedSubscription parentPause_, parentEnd_;
};

}  // namespace lib
