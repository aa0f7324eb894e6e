/*
 * Synthesizes a sound effect by adding up layers, each from one line of a recipe. makeEffect hands
 * a line to readLayer, which checks it and turns milliseconds into seconds; the Layer then adds
 * its samples to a mono buffer that all layers share. Tones are sums of harmonics, while noise may
 * pass a band filter, and both are shaped by loudness. Pitches and bands stay binary logarithms
 * until a sample is computed, so that glides sound even.
 */
#include "effect.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>
#include <random>
#include <sstream>
#include <stdexcept>

#include "../text.hpp"

namespace bake {
namespace {

constexpr double fullTurn = 2 * std::numbers::pi;

/// Values that are spread evenly over the length of a layer, as in "620>250", with a Catmull-Rom spline through them.
class Curve {
 public:
  Curve(double value) : points_{value} {}
  Curve(const std::string& text, double (*read)(const std::string&)) {
    for (const std::string& word : piecesOf(text, '>')) points_.push_back(read(word));
  }
  /// `part` runs from 0 at the layer's start to 1 at its end.
  double at(double part) const {
    // The end points stand in for those beyond them, and a single value comes out unchanged. With
    // "620>250" read as octaves, halfway gives the mean of the logarithms, about 394 Hz and not
    // 435.
    const int last = int(points_.size()) - 1;
    const double place = std::clamp(part, 0.0, 1.0) * last;
    // Stops at the last piece, so that a part of 1 gives its end (t = 1) and not the start of a
    // piece beyond it.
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

/// The three formants of a small character's mouth, in Hz.
using Mouth = std::array<double, 3>;
const std::map<char, Mouth> mouths{{'a', {1050, 1600, 3300}}, {'e', {680, 2500, 3400}}, {'i', {400, 3000, 3800}},
                                   {'o', {600, 1050, 3200}},  {'u', {430, 900, 3000}},  {'m', {300, 1000, 2800}}};

enum class Timbre { sine, hollow, reed, voice, noise };

/// One line of an effect. Its functions take the time `t` in seconds from the layer's start.
struct Layer {
  Timbre timbre = Timbre::sine;
  std::string vowels;
  double start = 0, length = 0;              // seconds
  Curve pitch = std::log2(440.0), band = 0;  // both as the binary logarithm of Hz; a band of 0 filters nothing
  Curve volume = 1;
  double width = 1;                // of the band, in octaves
  // Attack is in ms as in the recipe until readLayer turns it into seconds, which loudness
  // expects.
  double attack = 3, decay = 1;    // decay: 0 holds, 1 falls evenly, 3 plucks
  double wobble = 0, depth = 0.5;  // times a second, semitones
  double tremble = 0;              // times a second
  unsigned seed = 1;

  double loudness(double t) const {
    const double left = std::max(0.0, 1 - t / length);
    // The last 20 ms fade out, or the last quarter of a layer shorter than 80 ms, so that even a
    // decay of 0 ends without a click. A layer of 40 ms fades over 10.
    const double edge = std::min({1.0, t / attack, (length - t) / std::min(0.02, length / 4)});
    const double shake = tremble ? 0.65 - 0.35 * std::cos(fullTurn * tremble * t) : 1;
    // The spline can swing below zero between its points, hence the bound on the volume.
    return std::max(0.0, volume.at(t / length)) * std::pow(left, decay) * std::max(0.0, edge) * shake;
  }

  // Glides through the vowels, which are spread evenly over the layer. With "aio" at 0.75, place
  // is 1.5, halfway from i to o, and the first formant is the geometric mean of 400 and 600, about
  // 490 Hz. An empty text would break the index; readLayer refuses a voice without vowels.
  Mouth mouth(double part) const {
    const double place = part * double(vowels.size() - 1);
    const size_t i = std::min(size_t(place), vowels.size() - 1), next = std::min(i + 1, vowels.size() - 1);
    const Mouth &a = mouths.at(vowels[i]), &b = mouths.at(vowels[next]);
    const double mix = place - double(i), soft = mix * mix * (3 - 2 * mix);
    Mouth now;
    for (size_t f = 0; f < 3; f++) now[f] = a[f] * std::pow(b[f] / a[f], soft);
    return now;
  }

  /// Returns the semitones off the pitch: a vibrato that takes a moment to begin, and the waver of a small voice.
  double bend(double t) const {
    const double vibrato = wobble ? std::sin(fullTurn * wobble * t) * depth * std::min(1.0, t / 0.12) : 0;
    return timbre == Timbre::voice
               ? vibrato + 0.12 * std::sin(fullTurn * 5.3 * t + seed) + 0.08 * std::sin(fullTurn * 13.7 * t)
               : vibrato;
  }

  /// Returns the amplitude of the k-th harmonic, which sounds at `hertz`.
  double overtone(int k, double hertz, const Mouth& mouth) const {
    if (timbre == Timbre::sine) return k == 1;
    if (timbre == Timbre::hollow) return k % 2 ? 1.0 / (k * k) : 0;
    if (timbre == Timbre::reed) return std::pow(k, -1.3);
    double sum = 0.02;
    for (size_t f = 0; f < 3; f++) {
      // A formant's peak falls to half at this distance from its middle: 150 Hz for one at 1000
      // Hz.
      const double off = (hertz - mouth[f]) / (90 + mouth[f] * 0.06);
      sum += (f == 0 ? 1 : f == 1 ? 0.6 : 0.3) / (1 + off * off);
    }
    return sum * std::pow(k, -0.7);
  }

  void addTo(std::vector<double>& out) const {
    const size_t first = size_t(start * sampleRate), frames = size_t(length * sampleRate);
    // The buffer only grows, filled with zeros, so layers may overlap and come in any order.
    if (out.size() < first + frames) out.resize(first + frames);
    if (timbre == Timbre::noise)
      addNoise(&out[first], frames);
    else
      addTone(&out[first], frames);
  }

 private:
  void addTone(double* out, size_t frames) const {
    constexpr int mostOvertones = 48;
    std::array<double, mostOvertones + 1> strength{};
    double phase = 0;
    int count = 1;
    for (size_t i = 0; i < frames; i++) {
      const double t = double(i) / sampleRate, part = t / length;
      const double hertz = std::exp2(pitch.at(part) + bend(t) / 12);
      // The phase adds up from sample to sample, so that a change of pitch never makes it jump.
      // Taking off full turns does not alter sin(k * phase), as k is a whole number.
      phase = std::fmod(phase + fullTurn * hertz / sampleRate, fullTurn);
      // The strengths are renewed only every 32 samples, which saves most of their cost. Harmonics
      // above 13 kHz are left out, except the first: 440 Hz gets 29 of them, and 100 Hz the full
      // 48.
      if (i % 32 == 0) {
        const Mouth now = timbre == Timbre::voice ? mouth(part) : Mouth{};
        count = timbre == Timbre::sine ? 1 : std::clamp(int(13000 / hertz), 1, mostOvertones);
        for (int k = 1; k <= count; k++) strength[size_t(k)] = overtone(k, k * hertz, now);
      }
      // Each sin(k * phase) follows from the two before it, which saves a sine for every harmonic.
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

  void addNoise(double* out, size_t frames) const {
    std::minstd_rand random(seed);
    struct {
      double low = 0, middle = 0;
    } filters[2];
    for (size_t i = 0; i < frames; i++) {
      const double t = double(i) / sampleRate;
      double x = double(random()) / double(std::minstd_rand::max()) * 2 - 1;
      if (const double octave = band.at(t / length); octave > 0) {
        // The bound keeps the band's middle below half the sample rate, where the tangent would
        // run off to infinity. A width of 1 octave gives a damping of about 0.71.
        const double g = std::tan(std::numbers::pi * std::min(0.45, std::exp2(octave) / sampleRate)),
                     damping = 2 * std::sinh(std::numbers::ln2 / 2 * width);
        for (auto& [low, middle] : filters) {  // state variable filters
          const double high = (x - (damping + g) * middle - low) / (1 + g * (damping + g));
          const double now = g * high + middle;
          middle = g * high + now;
          low += 2 * g * now;
          // The band output peaks at 1 / damping, so this gives the band's middle a gain of 1 at
          // any width.
          x = now * damping;
        }
        x *= 4;
      }
      out[i] += x * loudness(t);
    }
  }
};

Layer readLayer(const std::string& line) {
  using enum Timbre;
  static const std::map<std::string, Timbre> timbres{
      {"sine", sine}, {"hollow", hollow}, {"reed", reed}, {"voice", voice}, {"noise", noise}};
  static const std::map<std::string, double Layer::*> numbers{{"width", &Layer::width}, {"attack", &Layer::attack},
                                                              {"decay", &Layer::decay}, {"wobble", &Layer::wobble},
                                                              {"depth", &Layer::depth}, {"tremble", &Layer::tremble}};
  std::istringstream in(line);
  Layer layer;
  std::string kind;
  if (!(in >> kind >> layer.start >> layer.length) || layer.length <= 0)
    throw std::runtime_error("a layer needs its start and length");
  if (!timbres.contains(kind)) throw std::runtime_error("no kind of sound is called " + kind);
  layer.timbre = timbres.at(kind);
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
    if (!mouths.contains(vowel)) throw std::runtime_error("no vowel " + std::string(1, vowel));
  if (layer.timbre == Timbre::voice && layer.vowels.empty()) throw std::runtime_error("a voice needs vowels");
  // Comes after the options, which may have set the attack. That stays at 0.5 ms or more, so
  // loudness never divides by zero.
  layer.start /= 1000;
  layer.length /= 1000;
  layer.attack = std::max(0.5, layer.attack) / 1000;
  return layer;
}

}  // namespace

Sound makeEffect(const std::string& recipe) {
  Sound sound;
  std::vector<double> mono;
  eachLine(recipe, "line ", [&](const std::string& line, int lineNumber) {
    if (line.starts_with("level ")) {
      // Only noted here: master adds it to the loudness that it aims at.
      sound.level = number(line.substr(6));
      return;
    }
    Layer layer = readLayer(line);
    // Makes the noise and waver differ from line to line, yet come out the same at each run.
    layer.seed = lineNumber * 7919;
    layer.addTo(mono);
  });
  for (double x : mono) sound.samples.insert(sound.samples.end(), 2, float(x * 0.3));
  return sound;
}

}  // namespace bake
