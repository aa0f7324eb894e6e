#include "effect.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>
#include <random>
#include <set>
#include <sstream>
#include <stdexcept>

namespace bake {

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

// Values spread evenly over the length of a layer, as in 620>250, with a smooth line through them.
class Curve {
 public:
  Curve(double value) : points_{value} {}
  Curve(const std::string& text, double (*read)(const std::string&)) {
    std::istringstream in(text);
    for (std::string word; std::getline(in, word, '>');) points_.push_back(read(word));
  }
  double at(double part) const {
    const int last = int(points_.size()) - 1;
    const double place = std::clamp(part, 0.0, 1.0) * last;
    const int i = std::min(int(place), std::max(0, last - 1));
    auto point = [&](int k) { return points_[size_t(std::clamp(k, 0, last))]; };
    const double a = point(i), b = point(i + 1), t = place - i;
    const double in = (b - point(i - 1)) / 2, out = (point(i + 2) - a) / 2;
    return a + t * (in + t * (3 * (b - a) - 2 * in - out + t * (2 * (a - b) + in + out)));
  }

 private:
  std::vector<double> points_;
};

double number(const std::string& word) { return std::stod(word); }
double octaves(const std::string& hertz) { return std::log2(std::stod(hertz)); }

// A mouth's three resonances, for a small character.
using Mouth = std::array<double, 3>;
const std::map<char, Mouth> kMouths{{'a', {1050, 1600, 3300}}, {'e', {680, 2500, 3400}}, {'i', {400, 3000, 3800}},
                                    {'o', {600, 1050, 3200}},  {'u', {430, 900, 3000}},  {'m', {300, 1000, 2800}}};

struct Layer {
  std::string kind, vowels;
  double start = 0, length = 0;  // seconds
  Curve pitch = std::log2(440.0), volume = 1, band = 0;
  double width = 1;                // of the band, in octaves
  double attack = 3, decay = 1;    // decay: 0 holds, 1 falls evenly, 3 plucks
  double wobble = 0, depth = 0.5;  // times a second, semitones
  double tremble = 0;              // times a second
  unsigned seed = 1;

  double loudness(double t) const {
    const double left = std::max(0.0, 1 - t / length);
    const double edge = std::min({1.0, t / attack, (length - t) / std::min(0.02, length / 4)});
    const double shake = tremble ? 0.65 - 0.35 * std::cos(kTurn * tremble * t) : 1;
    return std::max(0.0, volume.at(t / length)) * std::pow(left, decay) * std::max(0.0, edge) * shake;
  }

  Mouth mouth(double part) const {
    const double place = part * double(vowels.size() - 1);
    const size_t i = std::min(size_t(place), vowels.size() - 1), next = std::min(i + 1, vowels.size() - 1);
    const Mouth &a = kMouths.at(vowels[i]), &b = kMouths.at(vowels[next]);
    const double mix = place - double(i), soft = mix * mix * (3 - 2 * mix);
    Mouth now;
    for (size_t f = 0; f < 3; f++) now[f] = a[f] * std::pow(b[f] / a[f], soft);
    return now;
  }

  // Semitones off the pitch: vibrato, which takes a moment to begin, and what no small voice can hold still.
  double bend(double t) const {
    const double vibrato = wobble ? std::sin(kTurn * wobble * t) * depth * std::min(1.0, t / 0.12) : 0;
    return kind == "voice" ? vibrato + 0.12 * std::sin(kTurn * 5.3 * t + seed) + 0.08 * std::sin(kTurn * 13.7 * t)
                           : vibrato;
  }

  double overtone(int k, double hertz, const Mouth& mouth) const {
    if (kind == "sine") return k == 1;
    if (kind == "hollow") return k % 2 ? 1.0 / (k * k) : 0;
    if (kind == "reed") return std::pow(k, -1.3);
    double sum = 0.02;
    for (size_t f = 0; f < 3; f++) {
      const double off = (hertz - mouth[f]) / (90 + mouth[f] * 0.06);
      sum += (f == 0 ? 1 : f == 1 ? 0.6 : 0.3) / (1 + off * off);
    }
    return sum * std::pow(k, -0.7);
  }

  void addTo(std::vector<double>& out) const {
    const size_t first = size_t(start * kRate), frames = size_t(length * kRate);
    if (out.size() < first + frames) out.resize(first + frames);
    if (kind == "noise")
      hiss(&out[first], frames);
    else
      ring(&out[first], frames);
  }

 private:
  void ring(double* out, size_t frames) const {
    constexpr int kMost = 48;
    std::array<double, kMost + 1> strength{};
    double phase = 0;
    int count = 1;
    for (size_t i = 0; i < frames; i++) {
      const double t = double(i) / kRate, part = t / length;
      const double hertz = std::exp2(pitch.at(part) + bend(t) / 12);
      phase = std::fmod(phase + kTurn * hertz / kRate, kTurn);
      if (i % 32 == 0) {
        const Mouth now = kind == "voice" ? mouth(part) : Mouth{};
        count = kind == "sine" ? 1 : std::clamp(int(13000 / hertz), 1, kMost);
        for (int k = 1; k <= count; k++) strength[size_t(k)] = overtone(k, k * hertz, now);
      }
      // sin(k x) from the two before it
      double before = 0, now = std::sin(phase), sum = 0;
      const double twice = 2 * std::cos(phase);
      for (int k = 1; k <= count; k++) {
        sum += strength[size_t(k)] * now;
        const double next = twice * now - before;
        before = now;
        now = next;
      }
      out[i] += sum * loudness(t);
    }
  }

  void hiss(double* out, size_t frames) const {
    std::minstd_rand random(seed);
    struct {
      double low = 0, middle = 0;
    } filters[2];
    for (size_t i = 0; i < frames; i++) {
      const double t = double(i) / kRate;
      double x = double(random()) / double(std::minstd_rand::max()) * 2 - 1;
      if (const double octave = band.at(t / length); octave > 0) {
        const double g = std::tan(std::numbers::pi * std::min(0.45, std::exp2(octave) / kRate)),
                     damping = 2 * std::sinh(std::numbers::ln2 / 2 * width);
        for (auto& [low, middle] : filters) {  // state variable filters
          const double high = (x - (damping + g) * middle - low) / (1 + g * (damping + g));
          const double now = g * high + middle;
          middle = g * high + now;
          low += 2 * g * now;
          x = now * damping;
        }
        x *= 4;
      }
      out[i] += x * loudness(t);
    }
  }
};

Layer readLayer(const std::string& line) {
  static const std::set<std::string> kinds{"sine", "hollow", "reed", "voice", "noise"};
  static const std::map<std::string, double Layer::*> numbers{{"width", &Layer::width}, {"attack", &Layer::attack},
                                                              {"decay", &Layer::decay}, {"wobble", &Layer::wobble},
                                                              {"depth", &Layer::depth}, {"tremble", &Layer::tremble}};
  std::istringstream in(line);
  Layer layer;
  if (!(in >> layer.kind >> layer.start >> layer.length) || layer.length <= 0)
    throw std::runtime_error("a layer needs its start and length");
  if (!kinds.count(layer.kind)) throw std::runtime_error("no kind of sound is called " + layer.kind);
  for (std::string key, value; in >> key >> value;) {
    if (key == "pitch") {
      layer.pitch = Curve(value, octaves);
    } else if (key == "band") {
      layer.band = Curve(value, octaves);
    } else if (key == "volume") {
      layer.volume = Curve(value, number);
    } else if (key == "vowels") {
      layer.vowels = value;
    } else if (const auto place = numbers.find(key); place != numbers.end()) {
      layer.*place->second = number(value);
    } else {
      throw std::runtime_error("a layer has no " + key);
    }
  }
  for (char vowel : layer.vowels)
    if (!kMouths.count(vowel)) throw std::runtime_error("no vowel " + std::string(1, vowel));
  if (layer.kind == "voice" && layer.vowels.empty()) throw std::runtime_error("a voice needs vowels");
  layer.start /= 1000;
  layer.length /= 1000;
  layer.attack = std::max(0.5, layer.attack) / 1000;
  return layer;
}

}  // namespace

Sound makeEffect(const std::string& recipe) {
  std::istringstream in(recipe);
  std::vector<double> mono;
  std::string line;
  for (unsigned number = 1; std::getline(in, line); number++) try {
      line = line.substr(0, line.find("//"));
      if (line.find_first_not_of(" \t\r") == std::string::npos) continue;
      Layer layer = readLayer(line);
      layer.seed = number * 7919;
      layer.addTo(mono);
    } catch (std::exception& e) {
      throw std::runtime_error("line " + std::to_string(number) + ": " + e.what());
    }
  Sound sound;
  for (double x : mono) sound.samples.insert(sound.samples.end(), 2, float(x * 0.3));
  return sound;
}

}  // namespace bake
