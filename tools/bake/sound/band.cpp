#include "band.hpp"

#include <fluidsynth.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <memory>
#include <set>
#include <stdexcept>

#include "drums.hpp"
#include "master.hpp"

namespace bake {
namespace {

constexpr const char* soundfont = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";
constexpr long blockFrames = 64;  // the synthesizer starts notes only at these steps

struct Event {
  long frame;
  const Score::Note* note;
  bool on;
};

/// What is rendered alone and then mixed: a player, or one drum of the drummer.
struct Part {
  int player, drum;  // `drum` is the drum's key, and 0 for all other players
  auto operator<=>(const Part&) const = default;
};

Part partOf(const Score& score, const Score::Note& note) {
  return {note.player, score.band[size_t(note.player)].isDrummer() ? note.key : 0};
}

/// Returns the starts and ends of a part's notes in order. `round` is the score's length in frames; a loop plays twice.
std::vector<Event> eventsOf(const Score& score, Part part, long round) {
  std::vector<Event> events;
  for (int pass = 0; pass <= int(score.loops); pass++)
    for (auto& note : score.notes) {
      if (partOf(score, note) != part) continue;
      const long start = std::lround(note.start * sampleRate) + pass * round,
                 end = std::lround(note.end * sampleRate) + pass * round;
      events.push_back({start, &note, true});
      events.push_back({std::max(start + 1000, end), &note, false});
    }
  std::ranges::stable_sort(events, {}, &Event::frame);
  return events;
}

using Settings = std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)>;

Settings synthesizerSettings() {
  Settings settings(new_fluid_settings(), delete_fluid_settings);
  fluid_settings_setnum(settings.get(), "synth.sample-rate", sampleRate);
  fluid_settings_setint(settings.get(), "synth.chorus.active", 0);
  fluid_settings_setint(settings.get(), "synth.dynamic-sample-loading", 1);
  fluid_settings_setnum(settings.get(), "synth.reverb.room-size", 0.6);
  fluid_settings_setnum(settings.get(), "synth.reverb.damp", 0.4);
  fluid_settings_setnum(settings.get(), "synth.reverb.width", 0.9);
  fluid_settings_setnum(settings.get(), "synth.reverb.level", 0.9);
  return settings;
}

/// Gives a synthesizer's first channel the player's instrument and place in the room.
void seat(fluid_synth_t* synth, const Score::Player& player) {
  constexpr int reverbControl = 91, panControl = 10;  // as MIDI numbers them
  const int fontId = fluid_synth_sfload(synth, soundfont, 0);
  if (fontId == FLUID_FAILED) throw std::runtime_error(std::string("cannot load ") + soundfont);
  fluid_synth_set_interp_method(synth, -1, FLUID_INTERP_HIGHEST);
  if (fluid_synth_program_select(synth, 0, fontId, player.bank, player.program) == FLUID_FAILED)
    throw std::runtime_error("the soundfont has no instrument for " + player.name);
  fluid_synth_cc(synth, 0, panControl, int(64 + player.pan * 0.63));
  fluid_synth_cc(synth, 0, reverbControl, int(player.room * 1.27));
}

Sound playAlone(const Score& score, Part part, long round) {
  const Settings settings = synthesizerSettings();
  const std::unique_ptr<fluid_synth_t, decltype(&delete_fluid_synth)> owner(new_fluid_synth(settings.get()),
                                                                            delete_fluid_synth);
  fluid_synth_t* synth = owner.get();
  seat(synth, score.band[size_t(part.player)]);

  const auto events = eventsOf(score, part, round);
  const long ringing = 4 * sampleRate, total = score.loops ? 2 * round : round + ringing;
  Sound sound;
  sound.samples.resize(size_t(total) * 2);
  float* out = sound.samples.data();
  size_t next = 0;
  for (long frame = 0; frame < total; frame += blockFrames) {
    for (; next < events.size() && events[next].frame < frame + blockFrames / 2; next++) {
      const auto& [at, note, on] = events[next];
      if (on)
        fluid_synth_noteon(synth, 0, note->key, note->velocity);
      else
        fluid_synth_noteoff(synth, 0, note->key);
    }
    fluid_synth_write_float(synth, int(std::min(blockFrames, total - frame)), out, int(frame * 2), 2, out,
                            int(frame * 2 + 1), 2);
  }
  return sound;
}

/// Returns the gain in dB that makes a part as loud in the mix as its player's volume says.
double levelOf(const Score& score, Part part, const Sound& sound) {
  const double volume = score.band[size_t(part.player)].volume - 30;
  if (!part.drum) return volume - (score.isMusic() ? wholeLoudness(sound) : peakLoudness(sound));
  int hardest = 1;
  for (auto& note : score.notes)
    if (partOf(score, note) == part) hardest = std::max(hardest, note.velocity);
  const Drum& drum = *std::ranges::find(drumKit, part.drum, &Drum::key);
  return volume + 20 * std::log10(hardest / 100.0) + drum.volume - peakLoudness(sound);
}

/// Keeps the second of two rounds, which has the first one's ringing in it. Its last 10 ms fade into the end of the
/// first round, so that the loop has no click.
void closeLoop(std::vector<float>& samples, long round) {
  constexpr long blendFrames = sampleRate / 100;
  for (long i = 0; i < blendFrames * 2; i++) {
    const float part = float(i / 2 + 1) / blendFrames;
    const size_t end = size_t(2 * round - blendFrames) * 2 + size_t(i),
                 before = size_t(round - blendFrames) * 2 + size_t(i);
    samples[end] += (samples[before] - samples[end]) * part;
  }
  samples.erase(samples.begin(), samples.begin() + round * 2);
}

}  // namespace

std::string soundfontVersion() {
  if (!std::filesystem::exists(soundfont)) throw std::runtime_error("install musescore-general-soundfont-small");
  return soundfont + std::to_string(std::filesystem::file_size(soundfont));
}

Sound perform(const Score& score) {
  for (const int chatter : {FLUID_WARN, FLUID_INFO}) fluid_set_log_function(chatter, nullptr, nullptr);
  const long round = std::lround(score.length * sampleRate / blockFrames) * blockFrames;
  std::set<Part> parts;
  for (auto& note : score.notes) parts.insert(partOf(score, note));
  Sound mix;
  for (Part part : parts) {
    const Sound sound = playAlone(score, part, round);
    const float gain = float(std::pow(10, levelOf(score, part, sound) / 20));
    mix.samples.resize(sound.samples.size());
    for (size_t i = 0; i < sound.samples.size(); i++) mix.samples[i] += sound.samples[i] * gain;
  }
  if (score.loops) closeLoop(mix.samples, round);
  return mix;
}

}  // namespace bake
