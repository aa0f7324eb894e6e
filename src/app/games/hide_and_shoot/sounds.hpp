#pragma once
// The sounds for a slingshot and for a hit on a cap. The game itself has neither.

#include "lib/app.hpp"
#include "lib/media/sound_list.hpp"

namespace app::hide_and_shoot::sounds {

/// The creak of the band. It may be called at every move of the finger: a creak that still plays is left alone.
inline void drag() {
  if (!lib::app().sounds->isPlaying("game_shoot_drag")) lib::app().sounds->play("game_shoot_drag");
}

inline void capHit() { lib::app().sounds->play("game_shoot_cap_hit"); }

}  // namespace app::hide_and_shoot::sounds
