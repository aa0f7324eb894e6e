#pragma once

#include <string>
#include <vector>

namespace bake {

struct Chord {
  int root = 0, bass = 0;  // semitones above C
  std::vector<int> tones;  // semitones above the root

  /// Reads a name such as "Gm7" or "Bb/F". Throws when there is no such chord.
  static Chord parse(const std::string& name);
  /// Returns the key of a second voice: the chord's next tone that is at least a third lower.
  int below(int key) const;
  /// Returns the semitones from the root to a step of its scale, '2' to '9'; '0' is the fifth below.
  int step(char sign) const;
};

/// Reads a note such as "bb" or "F#" from `at` on, and moves `at` behind it. Returns its semitones above C.
int readPitch(const std::string& word, size_t& at);

/// Returns the lowest MIDI key from `low` up that has this pitch in any octave.
int keyFrom(int low, int pitch);

}  // namespace bake
