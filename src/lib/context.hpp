#pragma once
// An owner of sounds, timers and tweens: a scene, a popup, a game. Controls that play a sound or take time are given
// one, and what they started pauses and ends with it.

#include <memory>

#include "lib/media/sound_manager.hpp"
#include "lib/system/timer_manager.hpp"
#include "lib/system/transition_manager.hpp"

namespace lib {

struct Context {
  std::unique_ptr<SoundManager> sndMgr = std::make_unique<SoundManager>();  // a screen may bring its own kind
  TimerManager timerMgr;
  TransitionManager transMgr;
};

}  // namespace lib
