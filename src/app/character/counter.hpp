#pragma once
// Counts frames for something that happens at random intervals, such as a blink.
//
//   if (blinks.run()) blink();  // once a frame

#include <algorithm>

#include "lib/core/random.hpp"

namespace app {

class CircularCounter {
 public:
  /// Takes the shortest and the longest period in frames, both at least 1.
  CircularCounter(int rangeMin, int rangeMax) : rangeMin_(rangeMin), rangeMax_(rangeMax) {}

  /// Counts one frame. Returns true at the end of a period, and then draws the length of the next one.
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
