#pragma once
// Something that happens now and then, such as a blink: if (blinks.run()) blink(); once a frame.

#include <algorithm>

#include "lib/system/random.hpp"

namespace app {

class CircularCounter {
 public:
  /// The shortest and the longest period in frames, from 1.
  CircularCounter(int rangeMin, int rangeMax) : rangeMin_(rangeMin), rangeMax_(rangeMax) {}

  /// True at the end of each period. Every period has a length of its own.
  bool run() {
    if (++count_ < step_) return false;
    count_ = 0;
    step_ = lib::randomInt(rangeMin_, rangeMax_);
    return true;
  }
  /// Shortens the longest of the periods to come.
  void speedUp(int delta = 1) { rangeMax_ = std::clamp(rangeMax_ - delta, rangeMin_ + 2, rangeMin_ + 100); }

 private:
  int rangeMin_, rangeMax_;
  int count_ = 0, step_ = lib::randomInt(rangeMin_, rangeMax_);
};

}  // namespace app
