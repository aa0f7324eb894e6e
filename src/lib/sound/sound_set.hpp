#pragma once
// The dynamic sounds whose keys contain a fragment, loaded for as long as this object lives.
//
//   SoundSet sounds("game");
//   app().sounds->play("game_shoot_tomato");

#include <string>

#include "lib/app.hpp"
#include "lib/sound/sound_list.hpp"

namespace lib {

class SoundSet {
 public:
  explicit SoundSet(std::string fragment) : fragment_(std::move(fragment)) { list().dynamicLoadSounds(fragment_); }
  SoundSet(const SoundSet&) = delete;
  /// The sounds stop and are unloaded, unless somebody else has loaded them too.
  ~SoundSet() { list().removeDynamicSounds(fragment_); }

  /// These act on every sound of the set that is playing now, whoever started it.
  void pause() { list().pauseDynamicSounds(fragment_); }
  void resume() { list().resumeDynamicSounds(fragment_); }
  void stop() { list().stopDynamicSounds(fragment_); }

 private:
  static SoundList& list() { return *app().sounds; }

  const std::string fragment_;
};

}  // namespace lib
