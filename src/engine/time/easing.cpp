#include "engine/time/easing.hpp"

#include <cmath>
#include <numbers>

namespace engine {

double ease(Easing easing, double t) {
  switch (easing) {
    case Easing::linear:
      return t;
    case Easing::outQuad:
      return 1 - (1 - t) * (1 - t);
    case Easing::inOutQuad:
      return t < 0.5 ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t);
    case Easing::outExpo:
      return 1 - std::exp2(-10 * t);
    case Easing::inExpo:
      return std::exp2(10 * (t - 1));
    case Easing::inCubic:
      return t * t * t;
    case Easing::inCirc:
      return 1 - std::sqrt(1 - t * t);
    case Easing::outElastic:
      return 1 + std::exp2(-10 * t) * std::sin(2 * std::numbers::pi * (t - 0.075) / 0.3);
  }
  return t;
}

}  // namespace engine
