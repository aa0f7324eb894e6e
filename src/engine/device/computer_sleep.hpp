#pragma once
// Sends the app into the background before the computer falls asleep, so that the textures are copied while the
// graphics card still has them. logind tells of the sleep, and waits for a moment for whoever has asked it to.

#include "engine/device/bus.hpp"

namespace engine {

class ComputerSleep {
 public:
  ComputerSleep();
  /// Acts on what logind has told since the last call. The loop calls it before each frame. It waits only when the app
  /// is in the background. Behind a locked screen the app stays there when the computer awakes.
  void step(bool screenIsLocked);

 private:
  /// Asks logind to tell of the next sleep early.
  void askForDelay();
  /// Drops the taps of a child who goes on, because they would bring the app back before the computer sleeps. Returns
  /// after a second without any, or when logind tells that the computer is awake.
  void dropTaps();

  const BusConnection bus_;
  BusMessage delay_;  // logind's answer; the computer stays awake until the file in it is closed
};

}  // namespace engine
