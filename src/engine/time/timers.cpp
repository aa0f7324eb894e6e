#include "engine/time/timers.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/calls.hpp"

namespace engine {
namespace {

/// Sums of frame times may fall short of a due time by a rounding error.
constexpr double timerSlack = 1e-6;

}  // namespace

void Timer::cancel() {
  expired_ = true;
  if (!calling_) std::exchange(call_, nullptr);  // frees what the callback has captured
}

void Timer::pause() {
  if (paused_ || expired_ || !owner_) return;
  paused_ = true;
  left_ = due_ - owner_->now_;
}

void Timer::resume() {
  if (!paused_ || expired_ || !owner_) return;
  paused_ = false;
  due_ = owner_->now_ + left_;
}

Timers::~Timers() {
  for (auto& timer : timers_) timer->owner_ = nullptr;
}

TimerRef Timers::start(double delay, std::function<void(Timer&)> call, int times) {
  auto timer = std::make_shared<Timer>();
  timer->call_ = std::move(call);
  timer->period_ = std::max(0.0, delay);
  timer->due_ = now_ + timer->period_;
  timer->times_ = times;
  timer->order_ = ++lastOrder_;
  timer->owner_ = this;
  timers_.push_back(timer);
  return timer;
}

int Timers::count() const {
  return std::count_if(timers_.begin(), timers_.end(), [](auto& timer) { return !timer->expired_; });
}

void Timers::step() {
  due_.clear();
  for (auto& timer : timers_)
    if (timer->due_ <= now_ + timerSlack && timer->order_ <= passOrder_) due_.push_back(timer.get());
  std::sort(due_.begin(), due_.end(), [](const Timer* a, const Timer* b) {
    return a->due_ != b->due_ ? a->due_ < b->due_ : a->order_ < b->order_;
  });
  for (Timer* timer : due_)
    if (!timer->paused_ && !timer->expired_) call(*timer);
  std::erase_if(timers_, [](auto& timer) { return timer->expired_; });
}

void Timers::call(Timer& timer) {
  const bool last = ++timer.count_ >= timer.times_ && timer.times_ >= 0;
  if (timer.period_ > 0) {
    const double passed = std::floor((now_ + timerSlack - timer.due_) / timer.period_);
    timer.due_ += (passed + 1) * timer.period_;
  }
  timer.expired_ = last;
  timer.calling_ = true;
  protect([&] { timer.call_(timer); });
  timer.calling_ = false;
  if (timer.expired_) timer.cancel();
}

}  // namespace engine
