#include "notation.hpp"

#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace bake {
namespace {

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
  return p;
}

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

void readSection(std::string word, std::istream& in, const Notation& tune, Notation::Section& section) {
  auto& lines = section.lines;
  if (word == "like") {
    in >> word;
    if (!tune.sections.count(word)) throw std::runtime_error("no section " + word);
    section = tune.sections.at(word);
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
    Notation::Line now{.kind = word, .who = {}, .rest = {}};
    if (!(in >> now.who >> now.velocity)) throw std::runtime_error("who plays, and how loud?");
    std::getline(in, now.rest);
    auto same =
        std::find_if(lines.begin(), lines.end(), [&](auto& l) { return l.kind == now.kind && l.who == now.who; });
    if (same == lines.end()) same = lines.emplace(same);
    *same = now;
  }
}

}  // namespace

Notation Notation::parse(const std::string& text) {
  Notation tune;
  std::vector<std::vector<double>> usualBeats;
  Section* section = nullptr;
  std::istringstream lines(text);
  std::string line, word;
  for (int number = 1; std::getline(lines, line); number++) try {
      std::istringstream in(line.substr(0, line.find("//")));
      if (!(in >> word)) continue;
      if (word[0] == '[') {
        section = &tune.sections[word.substr(1, word.find(']') - 1)];
        section->beats = usualBeats;
      } else if (word == "beats") {
        readBeats(in, section ? section->beats : usualBeats);
      } else if (section) {
        readSection(word, in, tune, *section);
      } else {
        readHead(word, in, tune);
      }
    } catch (const std::exception& error) {
      throw std::runtime_error("line " + std::to_string(number) + ": " + error.what());
    }
  return tune;
}

}  // namespace bake
