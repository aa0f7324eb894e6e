#pragma once
// A quiet popup for the end of a game, which a game may use in place of `GameComplete`. It plays no tune, and offers
// the same game again instead of the choice of games.

#include "app/ui/status/character_card.hpp"

namespace app {

class GameOverUi : public CharacterCard {
 public:
  /// It is built hidden. The button "again" calls the exit `play` with an empty name.
  GameOverUi(lib::Context& ctx, const CharacterSource&, const CardExits&);

  /// Pops up and lets the character come alive. Call it after the context has been paused.
  void start();
};

}  // namespace app
