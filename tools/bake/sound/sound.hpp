#pragma once

#include <vector>

namespace bake {

constexpr int kRate = 44100;

/// Rendered sound, left and right interleaved.
struct Sound {
  std::vector<float> samples;
  long frames() const { return long(samples.size() / 2); }
};

}  // namespace bake
