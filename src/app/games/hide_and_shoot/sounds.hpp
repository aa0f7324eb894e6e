#pragma once

#include <string>

#include "lib/app.hpp"
#include "lib/sound/sound_list.hpp"

namespace app::hide_and_shoot {

/// Plays one of the game's sounds by the end of its key: "tomato", "hit1" and so on.
inline void playSound(const std::string& name) { lib::app().sounds->play("game_shoot_" + name); }

/// The sounds for a slingshot and for a hit on a cap. The game itself has neither.
namespace sounds {

/// Plays the creak of the band. It may be called at every move of the finger: a creak that still plays is left alone.
inline void drag() {
  if (!lib::app().sounds->isPlaying("game_shoot_drag")) playSound("drag");
}

inline void capHit() { playSound("cap_hit"); }

}  // namespace sounds
}  // namespace app::hide_and_shoot
