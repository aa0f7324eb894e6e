#include "score.hpp"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <random>
#include <sstream>
#include <stdexcept>

#include "drums.hpp"
#include "harmony.hpp"
#include "notation.hpp"

namespace bake {

namespace {

using Line = Notation::Line;
using Section = Notation::Section;

struct Tone {  // of a melody, in steps
  double at = 0, length = 1;
  std::vector<int> keys;
  bool accent = false, staccato = false;
};

/// Plays the sections of a tune out into notes and beats.
class Arranger {
 public:
  Score score;

  explicit Arranger(const Notation& tune) : tune_(tune) {
    score.band = tune.band;
    score.loops = tune.loops;
    double bar = 0;
    for (auto& name : tune.order) try {
        if (!tune.sections.contains(name)) throw std::runtime_error("there is none");
        const Section& section = tune.sections.at(name);
        play(section, bar);
        bar += double(section.bars.size());
      } catch (const std::exception& error) {
        throw std::runtime_error("section " + name + ": " + error.what());
      }
    score.length = seconds(bar * tune_.beatsInBar);
    setBeats();
    separate();
  }

 private:
  const Notation& tune_;
  std::vector<double> danced_;  // seconds
  std::minstd_rand random_{7};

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

  // From -1 to 1. The same tune always gets the same human touch.
  double waver() { return double(random_() % 2001) / 1000 - 1; }

  void add(int who, int key, double velocity, double start, double end, double late = 0) {
    const double shift = (waver() * score.band[who].loose + late) / 1000;
    const int v = int(std::lround(std::clamp(velocity + waver() * 5, 1.0, 127.0)));
    score.notes.push_back({std::max(0.0, seconds(start) + shift), seconds(end) + shift, who, key, v});
  }

  double loudness(const Section& s, double bar) const {
    return (s.from + (s.to - s.from) * bar / double(s.bars.size())) / 100;
  }

  // The chord at a place of a section, and the place where the next one begins.
  static std::pair<Chord, double> chordAt(const Section& s, double bar) {
    std::vector<std::string> names;
    std::istringstream in(s.bars.at(size_t(bar)));
    for (std::string name; std::getline(in, name, ',');) names.push_back(name);
    const size_t which = size_t((bar - std::floor(bar)) * double(names.size()) + 1e-6);
    Chord chord = Chord::parse(names[which]);
    chord.root += s.shift;
    chord.bass += s.shift;
    return {chord, std::floor(bar) + double(which + 1) / double(names.size())};
  }

  void play(const Section& s, double firstBar) {
    for (size_t b = 0; b < s.bars.size() && !s.beats.empty(); b++)
      for (const double inBar : s.beats[b % s.beats.size()]) {
        const double beat = (firstBar + double(b)) * tune_.beatsInBar + inBar - 1;
        danced_.push_back(seconds(beat));
        if (!tune_.tick.empty()) strike(tune_.tick, 100, beat, beat + .5);
      }
    for (auto& line : s.lines) {
      if (line.kind == "lead" || line.kind == "second")
        sing(s, line, firstBar);
      else if (line.kind == "riff")
        riff(s, line, firstBar);
      else if (line.kind == "drum")
        drum(s, line, firstBar);
      else
        throw std::runtime_error("what is " + line.kind + "?");
    }
  }

  // A melody: notes with their lengths in steps, "|" between bars, names of phrases.
  std::vector<Tone> readTune(const std::string& text, double& at) const {
    std::vector<Tone> tune;
    std::istringstream in(text);
    int octave = 5;
    for (std::string word; in >> word;) {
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
        for (Tone tone : readTune(phrase->second, at)) {
          for (int& key : tone.keys) key += shift;
          tune.push_back(tone);
        }
        continue;
      }
      Tone tone{.at = at, .keys = {}};
      for (; word.size() > 1 && (word.back() == '!' || word.back() == '.'); word.pop_back())
        (word.back() == '!' ? tone.accent : tone.staccato) = true;
      const auto colon = word.find(':');
      if (colon != std::string::npos) tone.length = std::stod(word.substr(colon + 1));
      std::istringstream names(word.substr(0, colon));
      for (std::string name; word[0] != 'r' && std::getline(names, name, '+');) {
        size_t i = 0;
        const int pitch = readPitch(name, i);
        if (i < name.size()) octave = std::stoi(name.substr(i));
        tone.keys.push_back(pitch + 12 * (octave + 1));
      }
      at += tone.length;
      tune.push_back(tone);
    }
    return tune;
  }

  void sing(const Section& s, const Line& line, double firstBar) {
    const int who = player(line.who);
    const double stepsInBar = tune_.beatsInBar * tune_.steps;
    double end = 0;
    const auto tune = readTune(line.rest, end);
    if (std::fabs(end - stepsInBar * double(s.bars.size())) > 1e-6)
      throw std::runtime_error(line.who + " plays " + std::to_string(end / stepsInBar) + " bars of " +
                               std::to_string(s.bars.size()));
    for (auto& tone : tune) {
      const double bar = tone.at / stepsInBar, beat = firstBar * tune_.beatsInBar + tone.at / tune_.steps;
      const double hold = score.band[who].hold * (tone.staccato ? 0.5 : 1);
      const double stress = bar == std::floor(bar) ? 7 : std::fmod(tone.at, tune_.steps) == 0 ? 2 : -3;
      const double velocity = (line.velocity + stress + (tone.accent ? 14 : 0)) * loudness(s, bar);
      for (int key : tone.keys) {
        key += s.shift;
        if (line.kind == "second") key = chordAt(s, bar).first.below(key);
        add(who, key, velocity, beat, beat + tone.length * hold / tune_.steps);
      }
    }
  }

  // Calls `each` with the position, length (in bars) and sign of every stroke of a pattern. A word is a bar, its
  // signs share the bar, and the words repeat through the section.
  template <class Each>
  static void pattern(const Section& s, const std::string& text, Each each) {
    std::istringstream in(text);
    std::vector<std::string> words;
    for (std::string word; in >> word;) words.push_back(word);
    if (words.empty()) throw std::runtime_error("an empty pattern");
    for (size_t b = 0; b < s.bars.size(); b++) {
      const std::string& word = words[b % words.size()];
      for (size_t i = 0; i < word.size(); i++) {
        if (word[i] == '.' || word[i] == '-') continue;
        size_t next = i + 1;
        while (next < word.size() && word[next] == '-') next++;
        each(double(b) + double(i) / double(word.size()), double(next - i) / double(word.size()), word[i]);
      }
    }
  }

  // Accompaniment: 1 is the chord's bass, 2 to 9 count up from its root, 0 is the fifth below, c the whole chord.
  void riff(const Section& s, const Line& line, double firstBar) {
    const int who = player(line.who);
    const auto& p = score.band[who];
    std::string lowest, strokes;
    std::istringstream in(line.rest);
    in >> lowest;
    std::getline(in, strokes);
    double at = 0;
    const int low = readTune(lowest, at).at(0).keys.at(0);
    bool up = false;
    pattern(s, strokes, [&](double bar, double length, char sign) {
      const auto [chord, until] = chordAt(s, bar);
      const double velocity = (line.velocity + (bar == std::floor(bar) ? 5 : 0)) * loudness(s, bar);
      const double start = (firstBar + bar) * tune_.beatsInBar;
      const double end = std::min(start + length * tune_.beatsInBar * p.hold, (firstBar + until) * tune_.beatsInBar);
      if (sign == 'c') {
        std::vector<int> keys;
        for (int tone : chord.tones) keys.push_back(keyFrom(low, chord.root + tone));
        std::sort(keys.begin(), keys.end());
        if (up) std::reverse(keys.begin(), keys.end());
        for (size_t i = 0; i < keys.size(); i++)
          add(who, keys[i], velocity - double(i), start, end, double(i) * p.strum);
        up = !up && p.strum > 0;
        return;
      }
      const int key = sign == '1' ? keyFrom(low, chord.bass) : keyFrom(low, chord.root) + chord.step(sign);
      add(who, key, velocity, start, end);
    });
  }

  void strike(const std::string& name, double velocity, double start, double end) {
    const Drum* drum = std::ranges::find(kDrums, name, &Drum::name);
    if (drum == std::end(kDrums)) throw std::runtime_error("no drum " + name);
    add(player("drums"), drum->key, velocity, start, end, -drum->early);
  }

  void drum(const Section& s, const Line& line, double firstBar) {
    pattern(s, line.rest, [&](double bar, double length, char sign) {
      const double accent = sign == 'X' ? 18 : sign == 'o' ? -25 : 0;
      const double start = (firstBar + bar) * tune_.beatsInBar;
      strike(line.who, (line.velocity + accent) * loudness(s, bar), start, start + length * tune_.beatsInBar);
    });
  }

  // A dance move lasts until the next beat, but nobody dances faster than half a second or slower than one and a half.
  void setBeats() {
    for (size_t i = 0; i < danced_.size(); i++) {
      const double next = i + 1 < danced_.size() ? danced_[i + 1] : score.length;
      score.beats.push_back(
          {std::lround(danced_[i] * 1000), std::clamp(std::lround((next - danced_[i]) * 1000), 500L, 1500L)});
    }
  }

  // A note that begins while the same key still sounds ends the older one.
  void separate() {
    std::stable_sort(score.notes.begin(), score.notes.end(), [](auto& a, auto& b) { return a.start < b.start; });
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
