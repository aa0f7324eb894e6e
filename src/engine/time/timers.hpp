#pragma once
// Timers on the frame clock: `run().timers`. All times are in ms. App code usually starts them through a
// `lib::TimerManager`, which pauses and cancels them with their owner.

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Timers;

class Timer {
 public:
  void cancel();
  void pause();
  /// Goes on with the time that was left at the pause.
  void resume();
  /// Tells whether the timer is cancelled or has begun its last call.
  bool expired() const { return expired_; }
  /// Returns the number of calls so far, including one that is running.
  int count() const { return count_; }

 private:
  friend class Timers;
  double due_ = 0;          // the frame clock of the next call
  std::int64_t order_ = 0;  // timers are numbered in the order of their start
  bool paused_ = false, expired_ = false, calling_ = false;
  int count_ = 0, times_ = 1;
  double period_ = 0;
  double left_ = 0;  // the time until the next call, during a pause
  std::function<void(Timer&)> call_;
  Timers* owner_ = nullptr;
};
using TimerRef = std::shared_ptr<Timer>;

class Timers {
 public:
  explicit Timers(const double& clock) : now_(clock) {}
  ~Timers();
  /// Calls back every `delay` ms, `times` times; with -1, until the timer is cancelled. The first call comes in the
  /// next frame at the earliest. A timer fires at most once a frame, and does not catch up on missed calls. It runs on
  /// when the returned reference is dropped.
  TimerRef start(double delay, std::function<void(Timer&)> call, int times = 1);
  /// Returns the number of timers that have not expired.
  int count() const;

  /// The run calls this as a frame begins. Timers that are started from then on wait for the next frame.
  void beginPass() { passOrder_ = lastOrder_; }
  /// Calls the timers that are due, the earliest first. The run calls it once a frame.
  void step();

 private:
  friend class Timer;
  void call(Timer&);

  std::vector<TimerRef> timers_;
  std::vector<Timer*> due_;  // the buffer of `step`, kept so that a frame allocates nothing
  std::int64_t lastOrder_ = 0, passOrder_ = 0;
  const double& now_;
};

}  // namespace engine
