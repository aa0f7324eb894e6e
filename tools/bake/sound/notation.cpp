/*
 * Sorts the lines of a tune into a Notation by their first words. Notation::parse keeps a pointer
 * to the section opened last, and hands a line to readHead while there is none and to readSection
 * from then on; beats are read in both places. Phrases, melodies and patterns stay raw text here,
 * so a mistake inside them only shows when the tune is played out. Order counts, as a section can
 * copy only what has been read before it.
 */
#include "notation.hpp"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "../text.hpp"

namespace bake {
namespace {

// "1 2 | 1 3.5" becomes {{1, 2}, {1, 3.5}}. There is one bar from the start, so a line with no
// beats leaves a single empty bar, which silences the usual beats for a section.
void readBeats(std::istream& in, std::vector<std::vector<double>>& beats) {
  beats.assign(1, {});
  for (std::string word; in >> word;) {
    if (word == "|")
      beats.emplace_back();
    else
      beats.back().push_back(std::stod(word));
  }
}

Score::Player readPlayer(std::istream& in) {
  using Player = Score::Player;
  static const std::map<std::string, double Player::*> settings{{"volume", &Player::volume}, {"pan", &Player::pan},
                                                                {"room", &Player::room},     {"hold", &Player::hold},
                                                                {"strum", &Player::strum},   {"loose", &Player::loose}};
  Player player;
  std::string sound, key;
  in >> player.name >> sound;
  // The sound is "program" or "bank:program": "128:0" is program 0 of bank 128, and "24" is
  // program 24 of the default bank. The second stoi below stops at the colon by itself.
  const auto colon = sound.find(':');
  player.program = std::stoi(sound.substr(colon == std::string::npos ? 0 : colon + 1));
  if (colon != std::string::npos) player.bank = std::stoi(sound);
  while (in >> key) {
    const auto setting = settings.find(key);
    if (setting == settings.end() || !(in >> player.*setting->second))
      throw std::runtime_error("no such setting: " + key);
  }
  return player;
}

/// Reads a line that stands before the first section. `word` is its first word, and `in` holds the rest.
void readHead(std::string word, std::istream& in, Notation& tune) {
  if (word == "tempo") {
    in >> tune.tempo;
  } else if (word == "meter") {
    in >> tune.beatsInBar >> tune.steps;
  } else if (word == "swing") {
    in >> tune.swing;
  } else if (word == "tick") {
    in >> tune.tick;
  } else if (word == "loop") {
    tune.loops = true;
  } else if (word == "play") {
    while (in >> word) tune.order.push_back(word);
  } else if (word == "phrase") {
    in >> word;
    std::getline(in, tune.phrases[word]);
  } else if (word == "band") {
    tune.band.push_back(readPlayer(in));
  } else {
    throw std::runtime_error("what is " + word + "?");
  }
}

/// Reads what a player does. It replaces an earlier line of the same kind and player.
void readPlayerLine(const std::string& kind, std::istream& in, std::vector<Notation::Line>& lines) {
  using Line = Notation::Line;
  static const std::map<std::string, Line::Kind> kinds{
      {"lead", Line::lead}, {"second", Line::second}, {"riff", Line::riff}, {"drum", Line::drum}};
  if (!kinds.contains(kind)) throw std::runtime_error("what is " + kind + "?");
  Line line{.kind = kinds.at(kind)};
  if (!(in >> line.who >> line.velocity)) throw std::runtime_error("who plays, and how loud?");
  std::getline(in, line.rest);
  // Kind and player must both match, so one player can have a lead and a riff in the same section.
  // A replaced line keeps its place in the list.
  const auto same =
      std::ranges::find_if(lines, [&](auto& old) { return old.kind == line.kind && old.who == line.who; });
  if (same == lines.end())
    lines.push_back(line);
  else
    *same = line;
}

/// Reads a line of a section. `word` is its first word, and `in` holds the rest.
void readSection(std::string word, std::istream& in, const Notation& tune, Notation::Section& section) {
  if (word == "like") {
    in >> word;
    if (!tune.sections.contains(word)) throw std::runtime_error("no section " + word);
    // This overwrites the whole section, beats included, so "like" has to come before the lines
    // that change the copy.
    section = tune.sections.at(word);
  } else if (word == "without") {
    while (in >> word) std::erase_if(section.lines, [&](auto& line) { return line.who == word; });
  } else if (word == "swell") {
    in >> section.from >> section.to;
  } else if (word == "transpose") {
    in >> section.shift;
  } else if (word == "chords") {
    section.bars.clear();
    while (in >> word) section.bars.push_back(word);
  } else {
    readPlayerLine(word, in, section.lines);
  }
}

}  // namespace

Notation Notation::parse(const std::string& text) {
  Notation tune;
  std::vector<std::vector<double>> usualBeats;
  // Stays valid while sections are added, because a std::map does not move its elements.
  Section* section = nullptr;
  eachLine(text, "line ", [&](const std::string& line, int) {
    std::istringstream in(line);
    std::string word;
    in >> word;
    // eachLine skips blank lines, so there is a first word here.
    if (word[0] == '[') {
      section = &tune.sections[word.substr(1, word.find(']') - 1)];
      // A copy, so beats given within the section change neither the usual ones nor other
      // sections.
      section->beats = usualBeats;
    } else if (word == "beats") {
      readBeats(in, section ? section->beats : usualBeats);
    } else if (section) {
      readSection(word, in, tune, *section);
    } else {
      readHead(word, in, tune);
    }
  });
  return tune;
}

}  // namespace bake
