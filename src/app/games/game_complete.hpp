#pragma once
// The popup at the end of a game. It is built hidden, with the game, so that its opening costs no time.

#include <optional>

#include "app/popups/character_card.hpp"
#include "lib/sound/sound_set.hpp"

namespace app {

class GameComplete : public CharacterCard {
 public:
  /// The quiet version plays no tune. In place of the choice of games it has the button "again", which calls the exit
  /// `play` with an empty name.
  enum class Version { usual, quiet };

  GameComplete(lib::Context& ctx, const CharacterSource&, const CardExits&, Version = Version::usual);

  /// Pops up, plays the closing tune and lets the character come alive. Call it after the context has been paused.
  void start();

 private:
  /// Lets the buttons come last: a child that still taps as the time runs out must not leave by accident.
  void popUpButtons();

  const Version version_;
  std::optional<lib::SoundSet> sounds_;
};

}  // namespace app
