#pragma once
// Calls after a while, on the frame clock.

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
  /// The time that was left is kept.
  void resume();
  /// Has made its last call, or was cancelled.
  bool expired() const { return expired_; }
  /// Number of the running call, from 1.
  int count() const { return count_; }

 private:
  friend class Timers;
  double due_ = 0;
  std::int64_t order_ = 0;
  bool paused_ = false, expired_ = false, calling_ = false;
  int count_ = 0, times_ = 1;
  double period_ = 0, left_ = 0;
  std::function<void(Timer&)> call_;
  Timers* owner_ = nullptr;
};
using TimerRef = std::shared_ptr<Timer>;

class Timers {
 public:
  explicit Timers(const double& clock) : now_(clock) {}
  ~Timers();
  /// `times`: -1 is for ever. A repeating timer fires at most once a frame; due times that have passed are dropped.
  TimerRef start(double delay, std::function<void(Timer&)> call, int times = 1);
  /// Living timers.
  int count() const;

  /// A pass of the loop begins: what is started from now on waits for the next one.
  void beginPass() { passOrder_ = lastOrder_; }
  /// Calls what is due, the earliest first.
  void step();

 private:
  friend class Timer;
  void call(Timer&);

  std::vector<TimerRef> timers_;
  std::vector<Timer*> due_;
  std::int64_t lastOrder_ = 0, passOrder_ = 0;
  const double& now_;
};

}  // namespace engine
