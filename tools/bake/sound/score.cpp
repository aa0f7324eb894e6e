#include "score.hpp"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <random>
#include <sstream>
#include <stdexcept>

namespace bake {

namespace {

struct Chord {
  int root = 0, bass = 0;
  std::vector<int> tones;  // semitones above the root
  double until = 0;        // the bar where the next one begins
};

struct Tone {  // of a melody, in steps
  double at = 0, length = 1;
  std::vector<int> keys;
  bool accent = false, staccato = false;
};

struct Line {
  std::string kind, who, rest;
  int velocity = 0;
};

struct Section {
  std::vector<std::string> bars;  // the chords of each bar
  std::vector<Line> lines;
  std::vector<std::vector<double>> beats;  // a bar each, repeating
  double from = 100, to = 100;             // percent of loudness at its start and end
  int shift = 0;                           // semitones
};

const std::map<std::string, int> kDrums{
    {"stick", 31},      {"kick", 36},   {"rim", 37},     {"snare", 38}, {"clap", 39},   {"swish", 40}, {"hat", 42},
    {"pedal", 44},      {"tom", 45},    {"open", 46},    {"tom2", 47},  {"crash", 49},  {"tom3", 50},  {"ride", 51},
    {"tambourine", 54}, {"splash", 55}, {"bell", 56},    {"bongo", 60}, {"bongo2", 61}, {"conga", 63}, {"conga2", 64},
    {"agogo", 67},      {"cabasa", 69}, {"guiro", 73},   {"wood", 76},  {"wood2", 77},  {"ting", 80},  {"triangle", 81},
    {"shaker", 82},     {"sleigh", 83}, {"castanet", 85}};

int letter(char c) {
  const auto at = std::string("c d ef g a b").find(char(std::tolower(c)));
  if (at == std::string::npos || c == ' ') throw std::runtime_error(std::string("no such note: ") + c);
  return int(at);
}

int accidentals(const std::string& word, size_t& i) {
  int shift = 0;
  for (; i < word.size() && (word[i] == '#' || word[i] == 'b'); i++) shift += word[i] == '#' ? 1 : -1;
  return shift;
}

Chord readChord(const std::string& name) {
  static const std::map<std::string, std::vector<int>> kinds{
      {"", {0, 4, 7}},         {"m", {0, 3, 7}},        {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},
      {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}},     {"m6", {0, 3, 7, 9}},    {"dim", {0, 3, 6, 9}},
      {"sus", {0, 5, 7}},      {"7sus", {0, 5, 7, 10}}, {"add9", {0, 2, 4, 7}},  {"9", {0, 2, 4, 10}},
      {"aug", {0, 4, 8}},      {"m9", {0, 2, 3, 10}},   {"maj9", {0, 2, 4, 11}}, {"m7b5", {0, 3, 6, 10}}};
  size_t i = 1;
  Chord chord;
  chord.root = letter(name[0]) + accidentals(name, i);
  const auto slash = name.find('/');
  const auto kind = kinds.find(name.substr(i, slash == std::string::npos ? slash : slash - i));
  if (kind == kinds.end()) throw std::runtime_error("no such chord: " + name);
  chord.tones = kind->second;
  chord.bass = chord.root;
  if (slash != std::string::npos) {
    i = slash + 2;
    chord.bass = letter(name[slash + 1]) + accidentals(name, i);
  }
  return chord;
}

// The lowest key of that pitch class from `low` up.
int from(int low, int pitch) { return low + ((pitch - low) % 12 + 12) % 12; }

class Reader {
 public:
  Score score;

  void read(const std::string& text) {
    std::istringstream in(text);
    std::string line;
    for (int number = 1; std::getline(in, line); number++) try {
        readLine(line.substr(0, line.find("//")));
      } catch (std::exception& e) {
        throw std::runtime_error("line " + std::to_string(number) + ": " + e.what());
      }
    double bar = 0;
    for (auto& name : order_) {
      if (!sections_.count(name)) throw std::runtime_error("no section " + name);
      try {
        play(sections_[name], bar);
      } catch (std::exception& e) {
        throw std::runtime_error("section " + name + ": " + e.what());
      }
      bar += double(sections_[name].bars.size());
    }
    score.length = seconds(bar * beatsInBar_);
    setBeats();
    separate();
  }

 private:
  double tempo_ = 120, swing_ = 0.5;
  int beatsInBar_ = 4, steps_ = 2;
  std::vector<std::vector<double>> beats_;
  std::vector<std::string> order_;
  std::map<std::string, Section> sections_;
  std::map<std::string, std::string> phrases_;
  Section* section_ = nullptr;
  std::vector<double> danced_;  // seconds
  std::minstd_rand random_{7};

  void readLine(const std::string& line) {
    std::istringstream in(line);
    std::string word;
    if (!(in >> word)) return;
    if (word[0] == '[') {
      section_ = &sections_[word.substr(1, word.find(']') - 1)];
      section_->beats = beats_;
    } else if (word == "beats") {
      readBeats(in, section_ ? section_->beats : beats_);
    } else if (section_) {
      readSection(word, in, *section_);
    } else {
      readHead(word, in);
    }
  }

  static void readBeats(std::istream& in, std::vector<std::vector<double>>& beats) {
    beats.assign(1, {});
    for (std::string word; in >> word;) {
      if (word == "|")
        beats.emplace_back();
      else
        beats.back().push_back(std::stod(word));
    }
  }

  void readHead(std::string word, std::istream& in) {
    if (word == "tempo") {
      in >> tempo_;
    } else if (word == "meter") {
      in >> beatsInBar_ >> steps_;
    } else if (word == "swing") {
      in >> swing_;
    } else if (word == "loop") {
      score.loops = true;
    } else if (word == "play") {
      while (in >> word) order_.push_back(word);
    } else if (word == "phrase") {
      in >> word;
      std::getline(in, phrases_[word]);
    } else if (word == "band") {
      readPlayer(in);
    } else {
      throw std::runtime_error("what is " + word + "?");
    }
  }

  void readPlayer(std::istream& in) {
    using Player = Score::Player;
    static const std::map<std::string, double Player::*> settings{
        {"volume", &Player::volume}, {"pan", &Player::pan},     {"room", &Player::room},
        {"hold", &Player::hold},     {"strum", &Player::strum}, {"loose", &Player::loose}};
    Player p;
    std::string sound, key;
    in >> p.name >> sound;
    const auto colon = sound.find(':');
    p.program = std::stoi(sound.substr(colon == std::string::npos ? 0 : colon + 1));
    if (colon != std::string::npos) p.bank = std::stoi(sound);
    while (in >> key) {
      const auto setting = settings.find(key);
      if (setting == settings.end() || !(in >> p.*setting->second)) throw std::runtime_error("no such setting: " + key);
    }
    score.band.push_back(p);
  }

  void readSection(std::string word, std::istream& in, Section& section) {
    auto& lines = section.lines;
    if (word == "like") {
      in >> word;
      if (!sections_.count(word)) throw std::runtime_error("no section " + word);
      section = sections_[word];
    } else if (word == "without") {
      while (in >> word) std::erase_if(lines, [&](auto& l) { return l.who == word; });
    } else if (word == "swell") {
      in >> section.from >> section.to;
    } else if (word == "transpose") {
      in >> section.shift;
    } else if (word == "chords") {
      section.bars.clear();
      while (in >> word) section.bars.push_back(word);
    } else {
      Line now{.kind = word, .who = {}, .rest = {}};
      if (!(in >> now.who >> now.velocity)) throw std::runtime_error("who plays, and how loud?");
      std::getline(in, now.rest);
      auto same =
          std::find_if(lines.begin(), lines.end(), [&](auto& l) { return l.kind == now.kind && l.who == now.who; });
      if (same == lines.end()) same = lines.emplace(same);
      *same = now;
    }
  }

  double seconds(double beat) const {
    const double whole = std::floor(beat), part = beat - whole;
    const double swung = part < 0.5 ? part * 2 * swing_ : swing_ + (part - 0.5) * 2 * (1 - swing_);
    return (whole + swung) * 60 / tempo_;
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

  static Chord chordAt(const Section& s, double bar) {
    const std::string& names = s.bars.at(size_t(bar));
    std::vector<std::string> list;
    std::istringstream in(names);
    for (std::string name; std::getline(in, name, ',');) list.push_back(name);
    const size_t which = size_t((bar - std::floor(bar)) * double(list.size()) + 1e-6);
    Chord chord = readChord(list[which]);
    chord.until = std::floor(bar) + double(which + 1) / double(list.size());
    chord.root += s.shift;
    chord.bass += s.shift;
    return chord;
  }

  void play(const Section& s, double firstBar) {
    for (size_t b = 0; b < s.bars.size() && !s.beats.empty(); b++)
      for (double beat : s.beats[b % s.beats.size()])
        danced_.push_back(seconds((firstBar + double(b)) * beatsInBar_ + beat - 1));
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
        if (std::fabs(std::remainder(at, beatsInBar_ * steps_)) > 1e-6)
          throw std::runtime_error("bar line at step " + std::to_string(at));
        continue;
      }
      if (std::isupper(word[0])) {
        const auto sign = word.find_first_of("+-");
        const auto phrase = phrases_.find(word.substr(0, sign));
        if (phrase == phrases_.end()) throw std::runtime_error("no phrase " + word);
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
        size_t i = 1;
        const int pitch = letter(name[0]) + accidentals(name, i);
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
    const double stepsInBar = beatsInBar_ * steps_;
    double end = 0;
    const auto tune = readTune(line.rest, end);
    if (std::fabs(end - stepsInBar * double(s.bars.size())) > 1e-6)
      throw std::runtime_error(line.who + " plays " + std::to_string(end / stepsInBar) + " bars of " +
                               std::to_string(s.bars.size()));
    for (auto& tone : tune) {
      const double bar = tone.at / stepsInBar, beat = firstBar * beatsInBar_ + tone.at / steps_;
      const double hold = score.band[who].hold * (tone.staccato ? 0.5 : 1);
      const double stress = bar == std::floor(bar) ? 7 : std::fmod(tone.at, steps_) == 0 ? 2 : -3;
      const double velocity = (line.velocity + stress + (tone.accent ? 14 : 0)) * loudness(s, bar);
      for (int key : tone.keys) {
        key += s.shift;
        if (line.kind == "second") key = below(chordAt(s, bar), key);
        add(who, key, velocity, beat, beat + tone.length * hold / steps_);
      }
    }
  }

  // The second voice: the chord's next tone that is at least a third lower.
  static int below(const Chord& chord, int key) {
    for (int k = key - 3;; k--)
      for (int tone : chord.tones)
        if ((chord.root + tone - k) % 12 == 0) return k;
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
      const Chord chord = chordAt(s, bar);
      const double velocity = (line.velocity + (bar == std::floor(bar) ? 5 : 0)) * loudness(s, bar);
      const double start = (firstBar + bar) * beatsInBar_;
      const double end = std::min(start + length * beatsInBar_ * p.hold, (firstBar + chord.until) * beatsInBar_);
      if (sign == 'c') {
        std::vector<int> keys;
        for (int tone : chord.tones) keys.push_back(from(low, chord.root + tone));
        std::sort(keys.begin(), keys.end());
        if (up) std::reverse(keys.begin(), keys.end());
        for (size_t i = 0; i < keys.size(); i++)
          add(who, keys[i], velocity - double(i), start, end, double(i) * p.strum);
        up = !up && p.strum > 0;
        return;
      }
      const int third = std::count(chord.tones.begin(), chord.tones.end(), 3) ? 3 : 4;
      const int fifth = std::count(chord.tones.begin(), chord.tones.end(), 7) ? 7 : chord.tones[2];
      const int seventh = std::count(chord.tones.begin(), chord.tones.end(), 11) ? 11 : 10;
      const std::map<char, int> steps{{'2', 2},       {'3', third}, {'4', 5},  {'5', fifth},     {'6', 9},
                                      {'7', seventh}, {'8', 12},    {'9', 14}, {'0', fifth - 12}};
      const int key = sign == '1' ? from(low, chord.bass) : from(low, chord.root) + steps.at(sign);
      add(who, key, velocity, start, end);
    });
  }

  void drum(const Section& s, const Line& line, double firstBar) {
    const auto drum = kDrums.find(line.who);
    if (drum == kDrums.end()) throw std::runtime_error("no drum " + line.who);
    const int who = player("drums");
    pattern(s, line.rest, [&](double bar, double length, char sign) {
      const double accent = sign == 'X' ? 18 : sign == 'o' ? -25 : 0;
      const double start = (firstBar + bar) * beatsInBar_;
      add(who, drum->second, (line.velocity + accent) * loudness(s, bar), start, start + length * beatsInBar_);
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

Score Score::parse(const std::string& text) {
  Reader reader;
  reader.read(text);
  return std::move(reader.score);
}

}  // namespace bake
