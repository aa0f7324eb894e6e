#pragma once
// A scrub sound: it plays only while it is renewed, like a pen on paper.
//
//   AudioPlayer scratch("cut_moving");
//   scratch.play();           // at every move of the finger
//   scratch.setSpeed(0.4);
//   scratch.stop();           // when the finger lifts

#include <optional>
#include <string>

#include "engine/core/events.hpp"
#include "lib/sound/sound_list.hpp"

namespace app {

/// One playback is paused, resumed and looped over its middle, so a stroke takes one channel however long it is.
class AudioPlayer {
 public:
  /// The sound of `key` must be loaded.
  explicit AudioPlayer(std::string key);
  AudioPlayer(const AudioPlayer&) = delete;

  /// Starts or resumes the sound. It pauses when 150 ms pass without another call.
  void play();
  /// Moves the volume (not the pitch) a fifth of the way to `level`, 0 to 1. Does nothing while there is no playback.
  void setSpeed(double level);
  /// Ends the playback; the next one starts at the beginning and at the entry's volume.
  void stop();
  bool isPlaying() const { return playing_; }

 private:
  void onFrame(double now);

  std::string key_;
  double loopStart_ = 0, loopTime_ = 0;  // ms
  lib::SoundControllerRef playback_;
  bool playing_ = false;
  double timeLeft_ = 0, timePast_ = 0;  // ms until the pause, and since the last jump back
  std::optional<double> lastTime_;
  engine::ScopedSubscription frames_;
};

}  // namespace app
