#pragma once

#include <string>
#include <vector>

namespace bake {

/// A tune as text (sound/README.md explains the format), worked out into notes and beats.
struct Score {
  struct Player {
    std::string name;
    int bank = 0, program = 0;
    double volume = 0;   // dB against the others
    double pan = 0;      // -100 left to 100 right
    double room = 30;    // 0 to 100
    double hold = 0.95;  // how much of its length a note sounds
    double strum = 0;    // ms between the strings of a chord
    double loose = 8;    // ms a note may come early or late
    bool isDrummer() const { return bank == 128; }
  };
  struct Note {
    double start, end;  // seconds
    int player, key, velocity;
  };
  struct Beat {
    long time, length;  // ms
  };

  std::vector<Player> band;
  std::vector<Note> notes;
  std::vector<Beat> beats;  // empty unless the tune is for dancing
  double length = 0;        // seconds, without the last notes' ringing
  bool loops = false;
  /// Anything shorter is a jingle, and is mastered as an effect.
  bool isMusic() const { return length > 10; }

  /// Throws std::runtime_error with the line that cannot be read.
  static Score parse(const std::string& text);
};

}  // namespace bake
