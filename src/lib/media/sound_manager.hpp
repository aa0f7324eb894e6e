#pragma once
// A screen's sounds: the common ones, and the background music on channel 1 that runs on from screen to screen. Screens
// derive their own from it.

#include "lib/media/sound_list.hpp"

namespace lib {

class SoundManager {
 public:
  virtual ~SoundManager() = default;

  void tap();
  void flip();

  // Only when the music is on.
  /// Starts the music, or brings it back to full volume. Answers what this manager started itself.
  SoundControllerRef startCommonBg();
  void fadeCommonBg(double volume = 0.3);
  void restoreCommonBg(double volume = 1);

  /// The music was switched on or off. Off, it plays on silently, to come back where it is.
  void followMusicState();
  void stopCommonBg();
  void stopAll();

 private:
  SoundControllerRef music_;
};

}  // namespace lib
