#include "score.hpp"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <random>
#include <sstream>
#include <stdexcept>

#include "../text.hpp"
#include "drums.hpp"
#include "harmony.hpp"
#include "notation.hpp"

namespace bake {
namespace {

using Line = Notation::Line;
using Section = Notation::Section;

/// A note, a chord or a rest of a melody.
struct Tone {
  double at = 0, length = 1;  // in steps
  std::vector<int> keys = {};
  bool accent = false, staccato = false;
};

/// Reads a word such as "c5+e:2!". `octave` is that of the note before, and changes when the word names another.
Tone readTone(std::string word, int& octave) {
  Tone tone;
  for (; word.size() > 1 && (word.back() == '!' || word.back() == '.'); word.pop_back()) {
    tone.accent |= word.back() == '!';
    tone.staccato |= word.back() == '.';
  }
  const auto colon = word.find(':');
  if (colon != word.npos) tone.length = std::stod(word.substr(colon + 1));
  if (word[0] == 'r') return tone;
  for (const std::string& name : piecesOf(word.substr(0, colon), '+')) {
    size_t end = 0;
    const int pitch = readPitch(name, end);
    if (end < name.size()) octave = std::stoi(name.substr(end));
    tone.keys.push_back(pitch + 12 * (octave + 1));
  }
  return tone;
}

/// Plays the sections of a tune out into notes and beats.
class Arranger {
 public:
  Score score;

  explicit Arranger(const Notation& tune) : tune_(tune) {
    score.band = tune.band;
    score.loops = tune.loops;
    double bar = 0;
    for (auto& name : tune.order)
      blame("section " + name, [&] {
        if (!tune.sections.contains(name)) throw std::runtime_error("there is none");
        const Section& section = tune.sections.at(name);
        play(section, bar);
        bar += double(section.bars.size());
      });
    score.length = seconds(bar * tune_.beatsInBar);
    setBeats();
    separateNotes();
  }

 private:
  const Notation& tune_;
  std::vector<double> danced_;  // seconds
  std::minstd_rand random_{7};

  /// Returns the time of a beat, counted from 0, with the tune's swing.
  double seconds(double beat) const {
    const double whole = std::floor(beat), part = beat - whole;
    const double swung = part < 0.5 ? part * 2 * tune_.swing : tune_.swing + (part - 0.5) * 2 * (1 - tune_.swing);
    return (whole + swung) * 60 / tune_.tempo;
  }

  int player(const std::string& name) const {
    for (size_t i = 0; i < score.band.size(); i++)
      if (score.band[i].name == name) return int(i);
    throw std::runtime_error("nobody in the band is called " + name);
  }

  /// Returns a random number from -1 to 1. The same tune always gets the same ones.
  double waver() { return double(random_() % 2001) / 1000 - 1; }

  /// Adds a note, a little off in time and loudness as a person plays it. `start` and `end` are beats, `late` is in ms.
  void add(int who, int key, double velocity, double start, double end, double late = 0) {
    const double shift = (waver() * score.band[who].loose + late) / 1000;
    const int struck = int(std::lround(std::clamp(velocity + waver() * 5, 1.0, 127.0)));
    score.notes.push_back({std::max(0.0, seconds(start) + shift), seconds(end) + shift, who, key, struck});
  }

  /// Returns the factor by which a section's swell changes the velocities at a place in it.
  double loudness(const Section& section, double bar) const {
    return (section.from + (section.to - section.from) * bar / double(section.bars.size())) / 100;
  }

  /// Returns the chord at a place of a section, and the place where the next one begins. Places are in bars.
  static std::pair<Chord, double> chordAt(const Section& section, double bar) {
    const auto names = piecesOf(section.bars.at(size_t(bar)), ',');
    const size_t which = size_t((bar - std::floor(bar)) * double(names.size()) + 1e-6);
    Chord chord = Chord::parse(names[which]);
    chord.root += section.shift;
    chord.bass += section.shift;
    return {chord, std::floor(bar) + double(which + 1) / double(names.size())};
  }

  void play(const Section& section, double firstBar) {
    for (size_t b = 0; b < section.bars.size() && !section.beats.empty(); b++)
      for (const double inBar : section.beats[b % section.beats.size()]) {
        const double beat = (firstBar + double(b)) * tune_.beatsInBar + inBar - 1;
        danced_.push_back(seconds(beat));
        if (!tune_.tick.empty()) strike(tune_.tick, 100, beat, beat + .5);
      }
    for (auto& line : section.lines) {
      if (line.kind == Line::riff)
        riff(section, line, firstBar);
      else if (line.kind == Line::drum)
        drum(section, line, firstBar);
      else
        sing(section, line, firstBar);
    }
  }

  /// Reads a melody: notes with their lengths, "|" between bars, and names of phrases. `at` is the step at which it
  /// begins, and moves on to its end.
  std::vector<Tone> readMelody(const std::string& text, double& at) const {
    std::vector<Tone> melody;
    int octave = 5;
    for (const std::string& word : wordsOf(text)) {
      if (word == "|") {
        if (std::fabs(std::remainder(at, tune_.beatsInBar * tune_.steps)) > 1e-6)
          throw std::runtime_error("bar line at step " + std::to_string(at));
        continue;
      }
      if (std::isupper(word[0])) {
        const auto sign = word.find_first_of("+-");
        const auto phrase = tune_.phrases.find(word.substr(0, sign));
        if (phrase == tune_.phrases.end()) throw std::runtime_error("no phrase " + word);
        const int shift = sign == std::string::npos ? 0 : std::stoi(word.substr(sign));
        for (Tone tone : readMelody(phrase->second, at)) {
          for (int& key : tone.keys) key += shift;
          melody.push_back(tone);
        }
        continue;
      }
      Tone tone = readTone(word, octave);
      tone.at = at;
      at += tone.length;
      melody.push_back(tone);
    }
    return melody;
  }

  void sing(const Section& section, const Line& line, double firstBar) {
    const int who = player(line.who);
    const double stepsInBar = tune_.beatsInBar * tune_.steps;
    double end = 0;
    const auto melody = readMelody(line.rest, end);
    if (std::fabs(end - stepsInBar * double(section.bars.size())) > 1e-6)
      throw std::runtime_error(line.who + " plays " + std::to_string(end / stepsInBar) + " bars of " +
                               std::to_string(section.bars.size()));
    // A voice rises with its tune, and ends a phrase softly.
    double sum = 0;
    for (const auto& tone : melody) sum += tone.keys.empty() ? 0 : tone.keys.front();
    const double mean =
        sum / std::max<double>(1, std::ranges::count_if(melody, [](auto& tone) { return !tone.keys.empty(); }));
    for (auto& tone : melody) {
      const double bar = tone.at / stepsInBar, beat = firstBar * tune_.beatsInBar + tone.at / tune_.steps;
      const double hold = score.band[who].hold * (tone.staccato ? 0.5 : 1);
      const double stress = bar == std::floor(bar) ? 7 : std::fmod(tone.at, tune_.steps) == 0 ? 2 : -3;
      const double breath = tone.keys.empty() ? 0 : (tone.keys.front() - mean) / 2 - (&tone == &melody.back() ? 6 : 0);
      const double velocity = (line.velocity + stress + breath + (tone.accent ? 14 : 0)) * loudness(section, bar);
      for (int key : tone.keys) {
        key += section.shift;
        if (line.kind == Line::second) key = chordAt(section, bar).first.below(key);
        add(who, key, velocity, beat, beat + tone.length * hold / tune_.steps);
      }
    }
  }

  /// Calls `each` with the position, length (in bars) and sign of every stroke of a pattern. A word is a bar, its
  /// signs share the bar, and the words repeat through the section.
  template <class Each>
  static void pattern(const Section& section, const std::string& text, Each each) {
    const auto words = wordsOf(text);
    if (words.empty()) throw std::runtime_error("an empty pattern");
    for (size_t b = 0; b < section.bars.size(); b++) {
      const std::string& word = words[b % words.size()];
      for (size_t i = 0; i < word.size(); i++) {
        if (word[i] == '.' || word[i] == '-') continue;
        size_t next = i + 1;
        while (next < word.size() && word[next] == '-') next++;
        each(double(b) + double(i) / double(word.size()), double(next - i) / double(word.size()), word[i]);
      }
    }
  }

  /// Plays an accompaniment: 1 is the chord's bass, 2 to 9 count up from its root, 0 is the fifth below, c the chord.
  void riff(const Section& section, const Line& line, double firstBar) {
    const int who = player(line.who);
    const auto& musician = score.band[who];
    std::string lowest, strokes;
    std::istringstream in(line.rest);
    in >> lowest;
    std::getline(in, strokes);
    double at = 0;
    const int low = readMelody(lowest, at).at(0).keys.at(0);
    bool up = false;  // a strummed chord is played downwards and upwards in turn
    pattern(section, strokes, [&](double bar, double length, char sign) {
      const auto [chord, until] = chordAt(section, bar);
      const double velocity = (line.velocity + (bar == std::floor(bar) ? 5 : 0)) * loudness(section, bar);
      const double start = (firstBar + bar) * tune_.beatsInBar;
      const double end =
          std::min(start + length * tune_.beatsInBar * musician.hold, (firstBar + until) * tune_.beatsInBar);
      if (sign == 'c') {
        std::vector<int> keys;
        for (int tone : chord.tones) keys.push_back(keyFrom(low, chord.root + tone));
        std::sort(keys.begin(), keys.end());
        if (up) std::reverse(keys.begin(), keys.end());
        for (size_t i = 0; i < keys.size(); i++)
          add(who, keys[i], velocity - double(i), start, end, double(i) * musician.strum);
        up = !up && musician.strum > 0;
        return;
      }
      const int key = sign == '1' ? keyFrom(low, chord.bass) : keyFrom(low, chord.root) + chord.step(sign);
      add(who, key, velocity, start, end);
    });
  }

  void strike(const std::string& name, double velocity, double start, double end) {
    const Drum* drum = std::ranges::find(drumKit, name, &Drum::name);
    if (drum == std::end(drumKit)) throw std::runtime_error("no drum " + name);
    add(player("drums"), drum->key, velocity, start, end, -drum->early);
  }

  void drum(const Section& section, const Line& line, double firstBar) {
    pattern(section, line.rest, [&](double bar, double length, char sign) {
      const double accent = sign == 'X' ? 18 : sign == 'o' ? -25 : 0;
      const double start = (firstBar + bar) * tune_.beatsInBar;
      strike(line.who, (line.velocity + accent) * loudness(section, bar), start, start + length * tune_.beatsInBar);
    });
  }

  /// A dance move lasts until the next beat, but nobody dances faster than 0.5 or slower than 1.5 seconds.
  void setBeats() {
    for (size_t i = 0; i < danced_.size(); i++) {
      const double next = i + 1 < danced_.size() ? danced_[i + 1] : score.length;
      score.beats.push_back(
          {std::lround(danced_[i] * 1000), std::clamp(std::lround((next - danced_[i]) * 1000), 500L, 1500L)});
    }
  }

  /// Ends each note before the same player strikes the same key again.
  void separateNotes() {
    std::ranges::stable_sort(score.notes, {}, &Score::Note::start);
    std::map<std::pair<int, int>, Score::Note*> sounding;
    for (auto& note : score.notes) {
      if (score.loops) note.end = std::min(note.end, score.length - 0.004);
      auto& last = sounding[{note.player, note.key}];
      if (last) last->end = std::min(last->end, note.start - 0.004);
      last = &note;
    }
  }
};

}  // namespace

Score Score::parse(const std::string& text) { return Arranger(Notation::parse(text)).score; }

}  // namespace bake
