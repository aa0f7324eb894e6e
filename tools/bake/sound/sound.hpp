#pragma once

#include <vector>

namespace bake {

constexpr int sampleRate = 44100;  // frames a second

/// Rendered sound, left and right interleaved.
struct Sound {
  std::vector<float> samples;
  long frames() const { return long(samples.size() / 2); }
};

}  // namespace bake
