#pragma once
// A popup that shows the child's character alive on a little stage, after a build or a game. The character performs
// when it is touched, and three buttons lead back, to the editor, and through the entry popup to a game.

#include <string>
#include <vector>

#include "app/character/spine_monster.hpp"
#include "app/popups/layout_popup.hpp"

namespace app {

/// The ways on from a card. Each may be empty.
struct CardExits {
  lib::Callback<> back = {}, edit = {};
  lib::Callback<const std::string&> play = {};  // receives the name of a game
};

class CharacterCard : public LayoutPopup {
 protected:
  struct Look {
    /// A layout with the placeholder "role".
    std::string layoutName;
    Backdrop backdrop;
    /// What the character plays when it is touched, one after another.
    std::vector<std::string> actions;
  };

  /// The card is built hidden; `popup` shows it. A missing or damaged document gives an empty stage.
  CharacterCard(lib::Context& ctx, const Look&, const CharacterSource&);

  /// Wires the layout's buttons "back", "edit" and "game".
  void addExits(const CardExits&);

  std::shared_ptr<SpineMonster> monster_;
};

}  // namespace app
