#pragma once
// The sounds that all screens share, and the background music, which plays on channel 1 from screen to screen. A screen
// with more sounds derives a class from this one.

#include "lib/sound/sound_list.hpp"

namespace lib {

class SoundManager {
 public:
  /// The channel of the background music.
  static constexpr int musicChannel = 1;

  virtual ~SoundManager() = default;

  /// Plays the sound of a pressed button.
  void tap();
  /// Plays the sound of a turned page.
  void flip();

  // These three do nothing while the music is switched off. Volumes go from 0 to 1.

  /// Starts the music, or fades it back to full volume if it is playing. Returns the controller of the last music that
  /// this manager started here, or null.
  SoundControllerRef startCommonBg();
  /// Fades the music to a volume, or starts it at that volume.
  void fadeCommonBg(double volume = 0.3);
  /// Fades the music to a volume if it is playing.
  void restoreCommonBg(double volume = 1);

  /// Fades the music in or out after `Config::music_state` has changed. While it is off, it plays on silently.
  void followMusicState();
  /// Fades the music out and stops it.
  void stopCommonBg();
  /// Stops every sound of the app, and the music too.
  void stopAll();

 private:
  SoundControllerRef music_;
};

}  // namespace lib
