/*
 * Plays a score through FluidSynth into interleaved stereo samples. perform gives each player a
 * channel, turns the notes into a sorted list of on and off events, and renders block by block,
 * sending the events due before each block. A looping score is rendered twice and only the second
 * round is kept, so that its start already carries the ringing of the end.
 */
#include "band.hpp"

#include <fluidsynth.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <memory>
#include <stdexcept>

std::string findFont() {
  const char* font = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";
  if (!std::filesystem::exists(font)) throw std::runtime_error("install musescore-general-soundfont-small");
  return font;
}

Sound perform(const Score& score, const std::string& font) {
  constexpr long kBlock = 64;  // the synthesizer starts notes only at these steps
  constexpr int kReverb = 91, kVolume = 7, kPan = 10;
  std::unique_ptr<fluid_settings_t, void (*)(fluid_settings_t*)> settings(new_fluid_settings(), delete_fluid_settings);
  fluid_settings_setnum(settings.get(), "synth.sample-rate", kRate);
  // A player's index is its channel, so this also limits the size of the band.
  fluid_settings_setint(settings.get(), "synth.midi-channels", 32);
  fluid_settings_setint(settings.get(), "synth.polyphony", 512);
  fluid_settings_setint(settings.get(), "synth.chorus.active", 0);
  fluid_settings_setint(settings.get(), "synth.dynamic-sample-loading", 1);
  fluid_settings_setnum(settings.get(), "synth.gain", 0.3);
  fluid_settings_setnum(settings.get(), "synth.reverb.room-size", 0.6);
  fluid_settings_setnum(settings.get(), "synth.reverb.damp", 0.4);
  fluid_settings_setnum(settings.get(), "synth.reverb.width", 0.9);
  fluid_settings_setnum(settings.get(), "synth.reverb.level", 0.9);
  // Declared after the settings and thus deleted before them, as FluidSynth requires.
  std::unique_ptr<fluid_synth_t, void (*)(fluid_synth_t*)> owner(new_fluid_synth(settings.get()), delete_fluid_synth);
  fluid_synth_t* synth = owner.get();
  const int fontId = fluid_synth_sfload(synth, font.c_str(), 0);
  if (fontId == FLUID_FAILED) throw std::runtime_error("cannot load " + font);
  fluid_synth_set_interp_method(synth, -1, FLUID_INTERP_HIGHEST);
  for (int i = 0; i < int(score.band.size()); i++) {
    const auto& p = score.band[size_t(i)];
    if (fluid_synth_program_select(synth, i, fontId, p.bank, p.program) == FLUID_FAILED) throw std::runtime_error("the soundfont has no instrument for " + p.name);
    fluid_synth_cc(synth, i, kVolume, p.volume);
    // Maps -100, 0 and 100 to 1, 64 and 127.
    fluid_synth_cc(synth, i, kPan, 64 + p.pan * 63 / 100);
    fluid_synth_cc(synth, i, kReverb, p.room * 127 / 100);
  }

  struct Event {
    long frame;
    const Score::Note* note;
    bool on;
  };
  std::vector<Event> events;
  // A whole number of blocks, so both rounds start their notes at the same steps: 1000 frames
  // become 16 blocks, or 1024.
  const long round = std::lround(score.length * kRate / kBlock) * kBlock;
  for (int pass = 0; pass <= int(score.loops); pass++)
    for (auto& note : score.notes) {
      const long start = std::lround(note.start * kRate) + pass * round;
      events.push_back({start, &note, true});
      // Even the shortest note is held for 1000 frames.
      events.push_back({std::max(start + 1000, std::lround(note.end * kRate) + pass * round), &note, false});
    }
  // Stable, so at the same frame a note's off stays ahead of the on of a note listed later, which
  // may use the same key.
  std::stable_sort(events.begin(), events.end(), [](auto& a, auto& b) { return a.frame < b.frame; });

  Sound sound;
  const long ringing = 4 * kRate;
  const long total = score.loops ? 2 * round : round + ringing;
  sound.samples.resize(size_t(total) * 2);
  size_t next = 0;
  for (long frame = 0; frame < total; frame += kBlock) {
    // Picks the nearest block: an event at frame 95 sounds at 64, one at 96 waits for 128.
    for (; next < events.size() && events[next].frame < frame + kBlock / 2; next++) {
      const auto& [at, note, on] = events[next];
      if (on) fluid_synth_noteon(synth, note->player, note->key, note->velocity);
      else fluid_synth_noteoff(synth, note->player, note->key);
    }
    // The total need not be a multiple of the block, so the last one may be shorter.
    const int frames = int(std::min(kBlock, total - frame));
    fluid_synth_write_float(synth, frames, sound.samples.data(), int(frame * 2), 2, sound.samples.data(), int(frame * 2 + 1), 2);
  }
  if (!score.loops) return sound;

  // The second round has the first one's ringing in it. Its last moment turns into what led up to its beginning.
  constexpr long kBlend = kRate / 100;
  auto& s = sound.samples;
  for (long i = 0; i < kBlend * 2; i++) {
    // Both channels of a frame share one weight, which ends at 1. The last frame thus equals the
    // one just before the second round, and the jump back to the start continues smoothly.
    const float part = float(i / 2 + 1) / kBlend;
    const size_t end = size_t(2 * round - kBlend) * 2 + size_t(i), before = size_t(round - kBlend) * 2 + size_t(i);
    s[end] += (s[before] - s[end]) * part;
  }
  s.erase(s.begin(), s.begin() + round * 2);
  return sound;
}
