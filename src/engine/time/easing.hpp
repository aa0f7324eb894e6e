#pragma once

namespace engine {

enum class Easing { linear, outQuad, inOutQuad, outExpo, inExpo, inCubic, inCirc, outElastic };

/// Maps the elapsed fraction of the time, from 0 to 1, to the fraction of the way. `outElastic` overshoots 1.
double ease(Easing, double t);

}  // namespace engine
