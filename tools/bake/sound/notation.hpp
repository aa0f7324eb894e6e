#pragma once

#include <map>
#include <string>
#include <vector>

#include "score.hpp"

namespace bake {

/// A tune as it is written, before its sections are played out into notes.
struct Notation {
  /// What one player does in a section: "lead flute 84 ...".
  struct Line {
    enum Kind { lead, second, riff, drum };
    Kind kind = lead;
    std::string who = {}, rest = {};
    int velocity = 0;
  };
  struct Section {
    std::vector<std::string> bars;  // the chords of each bar
    std::vector<Line> lines;
    std::vector<std::vector<double>> beats;  // the beats that are danced to, bar by bar; they repeat
    double from = 100, to = 100;             // percent of loudness at its start and end
    int shift = 0;                           // semitones
  };

  double tempo = 120, swing = 0.5;
  int beatsInBar = 4, steps = 2;
  bool loops = false;
  std::string tick;  // the drum that marks every beat that is danced to
  std::vector<Score::Player> band;
  std::vector<std::string> order;
  std::map<std::string, Section> sections;
  std::map<std::string, std::string> phrases;

  /// Throws std::runtime_error with the line that cannot be read.
  static Notation parse(const std::string& text);
};

}  // namespace bake
