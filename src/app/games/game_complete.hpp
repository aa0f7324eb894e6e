#pragma once
// The popup at the end of a game. It is built hidden, with the game, so that its opening costs no time.

#include <optional>

#include "app/ui/status/character_card.hpp"
#include "lib/media/sound_set.hpp"

namespace app {

class GameComplete : public CharacterCard {
 public:
  GameComplete(lib::Context& ctx, const CharacterSource&, const CardExits&);

  /// Pops up, plays the closing tune and lets the character come alive. Call it after the context has been paused.
  void start();

 private:
  std::optional<lib::SoundSet> sounds_;
};

}  // namespace app
