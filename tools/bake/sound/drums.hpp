#pragma once

#include <string_view>

namespace bake {

struct Drum {
  std::string_view name;
  int key;            // its MIDI note
  double volume = 0;  // dB against the bass drum
  double early = 0;   // ms that it takes to get loud: it is struck so much before its beat
};

inline constexpr Drum drumKit[] = {{"stick", 31},        {"kick", 36},           {"rim", 37, -5},
                                   {"snare", 38},        {"clap", 39},           {"swish", 40, -6},
                                   {"hat", 42, -7},      {"pedal", 44, -8},      {"tom", 45},
                                   {"open", 46, -7},     {"tom2", 47},           {"crash", 49, -3},
                                   {"tom3", 50},         {"ride", 51, -8},       {"tambourine", 54, -6},
                                   {"splash", 55, -4},   {"bell", 56, -6},       {"bongo", 60, -4},
                                   {"bongo2", 61, -4},   {"conga", 63, -4},      {"conga2", 64, -4},
                                   {"agogo", 67, -7},    {"cabasa", 69, -7, 16}, {"guiro", 73, -7},
                                   {"wood", 76, -4},     {"wood2", 77, -4},      {"ting", 80, -8},
                                   {"triangle", 81, -8}, {"shaker", 82, -7, 30}, {"sleigh", 83, -7},
                                   {"castanet", 85, -6}};

}  // namespace bake
