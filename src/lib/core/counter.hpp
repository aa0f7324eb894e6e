#pragma once
// Counters for what happens at random.
//
//   CircularCounter blinks(100, 300);
//   if (blinks.run(engine::Run::framesIn(frame.delta))) blink();  // once a frame

#include <algorithm>
#include <optional>
#include <vector>

#include "lib/core/random.hpp"

namespace lib {

/// Counts sixtieths of a second, and fires after a random number of them, again and again.
class CircularCounter {
 public:
  /// Takes the shortest and the longest period, both at least 1.
  CircularCounter(int rangeMin, int rangeMax) : rangeMin_(rangeMin), rangeMax_(rangeMax) {}

  /// Counts on. Returns true at the end of a period, and then draws the length of the next one.
  bool run(double sixtieths = 1) {
    count_ += sixtieths;
    if (count_ < step_) return false;
    count_ = 0;
    step_ = randomInt(rangeMin_, rangeMax_);
    return true;
  }
  /// Begins the period anew.
  void reset() { count_ = 0; }
  /// Lets the next `run` fire.
  void trigger() { count_ = step_; }
  /// Goes to a point of the present period, by default its middle.
  void setStartingPoint(std::optional<double> count = {}) { count_ = count.value_or(step_ / 2); }
  /// Shortens the longest of the periods to come.
  void speedUp(int delta = 1) { rangeMax_ = std::clamp(rangeMax_ - delta, rangeMin_ + 2, rangeMin_ + 100); }

 private:
  int rangeMin_, rangeMax_;
  double count_ = 0;
  int step_ = randomInt(rangeMin_, rangeMax_);
};

/// Gives the elements of a list in turn, for ever, beginning at a random one. The list must not be empty.
template <class T>
class RandomStartCounter {
 public:
  explicit RandomStartCounter(std::vector<T> list)
      : list_(std::move(list)), next_(randomInt(0, static_cast<int>(list_.size()) - 1)) {}
  const T& getCurrent() {
    const T& current = list_[next_];
    next_ = (next_ + 1) % list_.size();
    return current;
  }

 private:
  std::vector<T> list_;
  size_t next_;
};

}  // namespace lib
