#pragma once

#include <string>

#include "lib/app.hpp"
#include "lib/sound/sound_list.hpp"

namespace app::hide_and_seek {

/// Plays one of the game's sounds by the end of its key: "yes", "no", "ready", "go", "open_door" and so on.
inline void playSound(const std::string& name) { lib::app().sounds->play("game_hide_and_seek_" + name); }
/// Does the same for a sound that several things make in one moment, which is heard once.
inline void playTogether(const std::string& name) { lib::app().sounds->playIfNotPlaying("game_hide_and_seek_" + name); }

}  // namespace app::hide_and_seek
