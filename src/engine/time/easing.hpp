#pragma once

namespace engine {

enum class Easing { linear, outQuad, outExpo, inExpo, inCubic, inCirc, outElastic };

/// Share of the way at `t` from 0 to 1.
double ease(Easing, double t);

}  // namespace engine
