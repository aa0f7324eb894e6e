#pragma once
// What the standard library lacks.

#include <algorithm>

namespace lib {

/// 1, -1 or 0.
constexpr int sign(double value) { return (value > 0) - (value < 0); }

/// For bounds that may cross, which `std::clamp` does not bear: then `low` holds.
constexpr double clamp(double value, double low, double high) { return std::max(std::min(value, high), low); }

struct Clamped {
  double value;
  bool atLimit;  // or beyond it
};
constexpr Clamped clamp2(double value, double low, double high) {
  return value <= low ? Clamped{low, true} : value >= high ? Clamped{high, true} : Clamped{value, false};
}

constexpr bool equalToZero(double value, double accuracy = 1e-7) { return -accuracy < value && value < accuracy; }

}  // namespace lib
