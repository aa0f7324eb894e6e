/*
 * Measures loudness, brings sounds to their level and writes them as MP3. master repeats
 * measuring, gain and limiting, with wholeLoudness for music and peakLoudness for effects; limit
 * comes last in each pass, so the ceiling holds in the result. Samples alternate between left and
 * right, so an index into them is twice the frame's number.
 */
#include "master.hpp"

#include <ebur128.h>
#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

namespace bake {
namespace {

constexpr double musicLoudness = -18, effectLoudness = -16;  // LUFS
constexpr float ceiling = 0.76f;                             // leaves room for what MP3 adds

struct Meter {
  explicit Meter(int mode) : state(ebur128_init(2, sampleRate, mode)) {}
  ~Meter() { ebur128_destroy(&state); }
  ebur128_state* state;
};

/// Keeps peaks below the ceiling. The gain glides down in the 5 ms before a peak, and up again in as long after it.
void limit(std::vector<float>& samples) {
  constexpr long reach = sampleRate / 200;
  const long frames = long(samples.size() / 2);
  std::vector<float> gain(size_t(frames), 1.f), least(size_t(frames), 1.f);
  bool loud = false;
  for (long i = 0; i < frames; i++) {
    const float peak = std::max(std::fabs(samples[size_t(i) * 2]), std::fabs(samples[size_t(i) * 2 + 1]));
    if (peak <= ceiling) continue;
    loud = true;
    // Each frame near a peak takes the lowest gain that any peak within reach needs. A peak of
    // 1.52 needs 0.5.
    for (long j = std::max(0L, i - reach); j <= std::min(frames - 1, i + reach); j++)
      least[size_t(j)] = std::min(least[size_t(j)], ceiling / peak);
  }
  if (!loud) return;
  double sum = 0;
  auto at = [&](long i) { return double(least[size_t(std::clamp(i, 0L, frames - 1))]); };
  // The gain is a running mean of `least` over 2 * reach + 1 frames. At a peak the whole window is
  // at or below the gain needed there, so the mean is too. The slope on each side of a lone peak
  // is two reaches long.
  for (long j = -reach; j <= reach; j++) sum += at(j);
  for (long i = 0; i < frames; i++) {
    gain[size_t(i)] = float(sum / (2 * reach + 1));
    sum += at(i + reach + 1) - at(i - reach);
  }
  // Both channels get the same gain, so that the sound does not shift to one side.
  for (size_t i = 0; i < samples.size(); i++) samples[i] *= gain[i / 2];
}

/// Lifts the treble above 3 kHz a little, which the soundfont's soft samples lack.
void brighten(std::vector<float>& samples) {
  const float follow = 1 - std::exp(-6.2832f * 3000 / sampleRate);
  for (size_t side : {0, 1}) {
    float low = samples[samples.size() - 2 + side];  // the filter begins with the last sample, as in a loop
    for (size_t i = side; i < samples.size(); i += 2) {
      low += (samples[i] - low) * follow;
      // What the low-pass leaves out is the treble, and up to 60 % of it is added.
      samples[i] += 0.6f * (samples[i] - low);
    }
  }
}

}  // namespace

double wholeLoudness(const Sound& sound) {
  Meter meter(EBUR128_MODE_I);
  double loudness = 0;
  ebur128_add_frames_float(meter.state, sound.samples.data(), size_t(sound.frames()));
  ebur128_loudness_global(meter.state, &loudness);
  return loudness;
}

double peakLoudness(const Sound& sound) {
  constexpr size_t stepFrames = sampleRate / 100;
  Meter meter(EBUR128_MODE_M);
  std::vector<float> padded(sampleRate / 5 * 2);  // so that a sound shorter than the window is measured too
  padded.insert(padded.end(), sound.samples.begin(), sound.samples.end());
  // Fills up the last step with silence, as each turn of the loop reads a whole one.
  padded.resize((padded.size() / stepFrames / 2 + 1) * stepFrames * 2);
  double most = -HUGE_VAL;
  for (size_t i = 0; i < padded.size(); i += stepFrames * 2) {
    double now = 0;
    ebur128_add_frames_float(meter.state, &padded[i], stepFrames);
    // Waits until the padding has filled the window of 200 ms. The index counts floats, two to a
    // frame.
    if (i >= sampleRate / 5 * 2 && ebur128_loudness_window(meter.state, 200, &now) == EBUR128_SUCCESS)
      most = std::max(most, now);
  }
  return most;
}

void master(Sound& sound, Use use) {
  const bool music = use == Use::music;
  if (music) brighten(sound.samples);
  for (int pass = 0; pass < 3; pass++) {  // limiting takes a little loudness away again
    const double loudness = music ? wholeLoudness(sound) : peakLoudness(sound);
    // Silence measures as minus infinity, from which no usable gain follows.
    if (!std::isfinite(loudness)) throw std::runtime_error("it is silent");
    // Music at -24 LUFS with a level of 0 gets 6 dB, which is a factor of about 2.
    const float gain = float(std::pow(10, ((music ? musicLoudness : effectLoudness) + sound.level - loudness) / 20));
    for (float& x : sound.samples) x *= gain;
    limit(sound.samples);
  }
}

void fadeOut(Sound& sound, double from, double to) {
  const long first = std::lround(from * sampleRate), end = std::lround(to * sampleRate);
  sound.samples.resize(size_t(end) * 2);
  // Falls in a straight line to exactly 0 at the last frame: a fade of four frames has the factors
  // 0.75, 0.5, 0.25 and 0.
  for (long i = first * 2; i < end * 2; i++) sound.samples[size_t(i)] *= float(end - 1 - i / 2) / float(end - first);
}

void writeMp3(const Sound& sound, const std::filesystem::path& file) {
  SF_INFO info{};
  info.samplerate = sampleRate;
  info.channels = 2;
  info.format = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III;
  std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> out(sf_open(file.c_str(), SFM_WRITE, &info), sf_close);
  if (!out) throw std::runtime_error("cannot write " + file.string() + ": " + sf_strerror(nullptr));
  int mode = SF_BITRATE_MODE_VARIABLE;
  double compression = 0.5;
  // Both settings must be made before the first samples are written.
  sf_command(out.get(), SFC_SET_BITRATE_MODE, &mode, sizeof mode);
  sf_command(out.get(), SFC_SET_COMPRESSION_LEVEL, &compression, sizeof compression);
  if (sf_writef_float(out.get(), sound.samples.data(), sound.frames()) != sound.frames())
    throw std::runtime_error("cannot write " + file.string());
}

}  // namespace bake
