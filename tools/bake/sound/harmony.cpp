/*
 * Turns names of notes and chords into semitones, and finds keys and steps within a chord. Pitches
 * may lie outside 0 to 11, as "cb" gives -1, so the search for keys compares them modulo 12.
 * Chord::parse reads root and bass with readPitch, and picks the tones that below and step work
 * on.
 */
#include "harmony.hpp"

#include <algorithm>
#include <cctype>
#include <map>
#include <stdexcept>

namespace bake {

int readPitch(const std::string& word, size_t& at) {
  // A letter's place in this text is its semitone, with spaces for the black keys: "f" is 5. At
  // the end of a word the null character is not found, so an empty name throws.
  const size_t letter = std::string("c d ef g a b").find(char(std::tolower(word[at++])));
  if (letter == std::string::npos) throw std::runtime_error("no such note: " + word);
  int pitch = int(letter);
  for (; at < word.size() && (word[at] == '#' || word[at] == 'b'); at++) pitch += word[at] == '#' ? 1 : -1;
  return pitch;
}

// The remainder may be negative, so 12 is added: keyFrom(40, 3) has -37 % 12 = -1, which becomes
// 11 and gives 51.
int keyFrom(int low, int pitch) { return low + ((pitch - low) % 12 + 12) % 12; }

Chord Chord::parse(const std::string& name) {
  static const std::map<std::string, std::vector<int>> kinds{
      {"", {0, 4, 7}},         {"m", {0, 3, 7}},        {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},
      {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}},     {"m6", {0, 3, 7, 9}},    {"dim", {0, 3, 6, 9}},
      {"sus", {0, 5, 7}},      {"7sus", {0, 5, 7, 10}}, {"add9", {0, 2, 4, 7}},  {"9", {0, 2, 4, 10}},
      {"aug", {0, 4, 8}},      {"m9", {0, 2, 3, 10}},   {"maj9", {0, 2, 4, 11}}, {"m7b5", {0, 3, 6, 10}}};
  size_t at = 0;
  const int root = readPitch(name, at);
  const size_t slash = std::min(name.find('/'), name.size());
  const auto kind = kinds.find(name.substr(at, slash - at));
  if (kind == kinds.end()) throw std::runtime_error("no such chord: " + name);
  at = slash + 1;
  return {root, slash < name.size() ? readPitch(name, at) : root, kind->second};
}

int Chord::below(int key) const {
  for (int lower = key - 3;; lower--)
    for (const int tone : tones)
      if ((root + tone - lower) % 12 == 0) return lower;
}

int Chord::step(char sign) const {
  const auto has = [&](int tone) { return std::ranges::count(tones, tone) > 0; };
  // The ninth chords in the table have a 2 but leave out the fifth, so it is taken as 7. In the
  // others without a 7, tones[2] is the altered fifth, such as 6 in "dim".
  const int third = has(3) ? 3 : has(4) ? 4 : 5, fifth = has(7) || has(2) ? 7 : tones[2];
  const int seventh = has(11) ? 11 : 10;
  const std::map<char, int> steps{{'2', 2},       {'3', third}, {'4', 5},  {'5', fifth},     {'6', 9},
                                  {'7', seventh}, {'8', 12},    {'9', 14}, {'0', fifth - 12}};
  if (!steps.contains(sign)) throw std::runtime_error(std::string("a riff has no sign ") + sign);
  return steps.at(sign);
}

}  // namespace bake
