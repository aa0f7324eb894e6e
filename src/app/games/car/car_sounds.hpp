#pragma once
// The sounds of a car.

#include "app/games/car/car_equips.hpp"
#include "lib/core/callback.hpp"
#include "lib/sound/sound_manager.hpp"

namespace app {

class CarSounds : public lib::SoundManager {
 public:
  /// Lets the tune of the ride play round and round, in place of the music of the screens.
  void startBg();
  /// Starts the sirens of these lights, or stops all sirens.
  void light(const CarEquips& alarms, bool on);
  /// Fades all sirens out.
  void fadeOutAlarm();
  /// Calls back when it has sounded, or at once if it can't.
  void horn(const lib::Callback<>& onComplete = {});
};

}  // namespace app
