#pragma once
// The sounds of a cutting table that has blocks in place of paper. They are loaded for as long as it lives, and each
// call returns the controller of what it plays.

#include "lib/sound/sound_manager.hpp"
#include "lib/sound/sound_set.hpp"

namespace app {

class CutSoundManager : public lib::SoundManager {
 public:
  lib::SoundControllerRef blockColor() { return play("cut_hit_color"); }
  lib::SoundControllerRef wheelSizeSelect() { return play("cut_hit_color"); }
  lib::SoundControllerRef blockCategory() { return play("cut_hit_block_catagory"); }
  lib::SoundControllerRef blockPick() { return play("cut_hit_block"); }
  lib::SoundControllerRef blockPlace() { return play("cut_place_block"); }
  lib::SoundControllerRef blockPlaceOk() { return play("cut_place_block_ok"); }
  lib::SoundControllerRef blockVanish1() { return play("cut_block_vanish1"); }
  lib::SoundControllerRef blockVanish2() { return play("cut_block_vanish2"); }
  lib::SoundControllerRef selectBarSwitchUp() { return play("cut_block_group_up"); }
  lib::SoundControllerRef selectBarSwitchDown() { return play("cut_block_group_up"); }

 private:
  static lib::SoundControllerRef play(const char* key) { return lib::app().sounds->play(key); }

  lib::SoundSet sounds_{"cut"};
};

}  // namespace app
