#pragma once
// The timers of one owner: a screen, a game, a widget. They pause and go together.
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
  ~TimerManager() { cancelAll(); }

  /// Listeners take the timer or nothing.
  template <class F>
  engine::TimerRef setTimeout(double delay, F listener) {
    return add(delay, call(std::move(listener)), 1);
  }
  /// `count` -1: until it is cancelled.
  template <class F>
  engine::TimerRef setInterval(double interval, F listener, int count = -1) {
    return add(interval, call(std::move(listener)), count);
  }
  /// Asks at every interval, first after one, and calls back once when the answer is true.
  engine::TimerRef periodCheck(double interval, std::function<bool()> condition, std::function<void()> callback);
  void clearTimer(const engine::TimerRef&);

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

  std::vector<engine::TimerRef> timers_;
};

}  // namespace lib
