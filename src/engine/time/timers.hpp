#pragma once
// Calls after a while, on the frame clock.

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
  std::function<void(Timer&)> call_;
  double due_ = 0, period_ = 0, left_ = 0;
  int count_ = 0, times_ = 1;
  bool paused_ = false, expired_ = false;
  Timers* owner_ = nullptr;
};
using TimerRef = std::shared_ptr<Timer>;

class Timers {
 public:
  /// `times`: -1 is for ever. A repeating timer fires at most once a frame; due times that have passed are dropped.
  TimerRef start(double delay, std::function<void(Timer&)> call, int times = 1);
  void step(double now);
  int count() const;

 private:
  friend class Timer;
  std::vector<TimerRef> timers_;
  double now_ = 0;
};

}  // namespace engine
