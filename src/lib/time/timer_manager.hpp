#pragma once
// The timers of one owner: a screen, a game, a widget. They pause together and are cancelled when the manager is
// destroyed, so their listeners need no guard. All times are in ms.
//
//   timers.setTimeout(250, [this] { close(); });
//   timers.setInterval(10, [this](engine::Timer& timer) { if (done()) timer.cancel(); });

#include <functional>
#include <type_traits>
#include <vector>

#include "engine/time/timers.hpp"

namespace lib {

class TimerManager {
 public:
  TimerManager() = default;
  TimerManager(const TimerManager&) = delete;
  ~TimerManager() { clear(); }

  /// Calls the listener once, after the delay. A listener takes an `engine::Timer&` or no argument.
  template <class F>
  engine::TimerRef setTimeout(double delay, F listener) {
    return add(delay, call(std::move(listener)), 1);
  }
  /// Calls the listener `count` times, at most once a frame; with -1, until the timer is cancelled.
  template <class F>
  engine::TimerRef setInterval(double interval, F listener, int count = -1) {
    return add(interval, call(std::move(listener)), count);
  }
  /// Tests the condition after every interval. The first time it holds, stops and calls back.
  engine::TimerRef peroidCheck(double interval, std::function<bool()> condition, std::function<void()> callback);
  /// Cancels a timer, whoever started it. Null does nothing.
  void clearTimer(const engine::TimerRef&);

  /// Pauses the timers that exist now. One that is started during the pause runs.
  void pauseAll();
  void resumeAll();
  void cancelAll();

 private:
  template <class F>
  static std::function<void(engine::Timer&)> call(F listener) {
    if constexpr (std::is_invocable_v<F&, engine::Timer&>)
      return listener;
    else
      return [listener = std::move(listener)](engine::Timer&) mutable { listener(); };
  }
  engine::TimerRef add(double delay, std::function<void(engine::Timer&)>, int count);
  void clear();

  std::vector<engine::TimerRef> timers_;
};

}  // namespace lib
