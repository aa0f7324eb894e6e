/*
 * Starts timers on the engine's shared timer service and keeps a reference to each, so that one
 * owner's timers can be paused, resumed or cancelled together. Everything started here passes
 * through add().
 */
#include "lib/time/timer_manager.hpp"

#include <algorithm>

#include "engine/run.hpp"
#include "lib/app.hpp"

namespace lib {

engine::TimerRef TimerManager::add(double delay, std::function<void(engine::Timer&)> listener, int count) {
  // Clearing out expired timers on each start keeps the list from growing with an owner that
  // starts many.
  std::erase_if(timers_, [](auto& timer) { return timer->expired(); });
  return timers_.emplace_back(engine::run().timers->start(delay, std::move(listener), count));
}

engine::TimerRef TimerManager::peroidCheck(double interval, std::function<bool()> condition,
                                           std::function<void()> callback) {
  return setInterval(interval,
                     [condition = std::move(condition), callback = std::move(callback)](engine::Timer& timer) {
                       if (!condition()) return;
                       // Cancelled before the callback, so the check is already over when that
                       // code runs, even if it throws.
                       timer.cancel();
                       callback();
                     });
}

void TimerManager::clearTimer(const engine::TimerRef& timer) {
  if (!timer) return;
  timer->cancel();
  std::erase(timers_, timer);
}

void TimerManager::pauseAll() {
  for (auto& timer : timers_) timer->pause();
}

void TimerManager::resumeAll() {
  for (auto& timer : timers_) timer->resume();
}

void TimerManager::cancelAll() {
  app().log.debug("cancell all timer");
  clear();
}

// The destructor calls this directly, so destroying a manager neither writes a log line nor needs
// app().
void TimerManager::clear() {
  for (auto& timer : timers_) timer->cancel();
  timers_.clear();
}

}  // namespace lib
