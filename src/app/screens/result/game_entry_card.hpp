#pragma once
// The card that shows a finished build: the new character, and for a course one to five stars.

#include <optional>

#include "app/popups/character_card.hpp"

namespace app {

/// Returns 1 to 5 stars for a score of 0 to 100, and 0 without a score. Five stars need 98.
int starsForScore(std::optional<double> score);

class GameEntryCard : public CharacterCard {
 public:
  /// With stars, the buttons wait until `starAnimation` has shown them. The context must have loaded the sounds "play".
  GameEntryCard(lib::Context& ctx, const CharacterSource&, int starNum, const CardExits&);

  /// Lets the stars land one by one, 300 ms each. Then the character greets and the buttons fade in.
  void starAnimation();

 private:
  void greet() { monster_->playAction("greeting1"); }
  void dropStar(int number);
  void showButtons();

  const int starNum_;
};

}  // namespace app
