#pragma once

#include <vector>

namespace bake {

constexpr int sampleRate = 48000;  // frames a second, as most desktops play them

/// Rendered sound, left and right interleaved.
struct Sound {
  std::vector<float> samples;
  double level = 0;  // dB against others of its kind
  long frames() const { return long(samples.size() / 2); }
};

}  // namespace bake
