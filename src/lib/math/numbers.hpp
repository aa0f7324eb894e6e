#pragma once
// Small functions on numbers that the standard library lacks.

#include <algorithm>

namespace lib {

/// Returns 1, -1 or 0.
constexpr int sign(double value) { return (value > 0) - (value < 0); }

/// Like `std::clamp`, but `low` may exceed `high`, in which case it returns `low`.
constexpr double clamp(double value, double low, double high) { return std::max(std::min(value, high), low); }

struct Clamped {
  double value;
  bool atLimit;  // the value was at a limit or beyond it
};
/// Clamps a value, and tells whether it has reached a limit.
constexpr Clamped clamp2(double value, double low, double high) {
  if (value <= low) return {low, true};
  if (value >= high) return {high, true};
  return {value, false};
}

constexpr bool equalToZero(double value, double accuracy = 1e-7) { return -accuracy < value && value < accuracy; }

}  // namespace lib
