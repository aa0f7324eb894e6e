#pragma once
// A popup that shows the child's character alive on a little stage, after a build or a game. The character performs
// when it is touched, and three buttons lead back, to the editor, and through the entry popup to a game.

#include <functional>
#include <string>
#include <vector>

#include "app/lib/spine_helper/tools/spine_monster.hpp"
#include "app/ui/psd_ui_manager.hpp"
#include "app/ui/status/transform.hpp"

namespace app {

/// The ways on from a card. Each may be empty.
struct CardExits {
  std::function<void()> back = {}, edit = {};
  std::function<void(const std::string& gameName)> play = {};
};

class CharacterCard : public Trans {
 protected:
  struct Look {
    /// A layout with the placeholder "role" and the buttons "back", "edit" and "game".
    std::string layoutName;
    /// Whether the screen behind is darkened. It takes no touches either way.
    bool dims;
    /// What the character plays when it is touched, one after another.
    std::vector<std::string> actions;
    /// The layout has "brush" in place of "edit", and in place of "game" the button "again", which calls `play` without
    /// a name instead of offering the games.
    bool playsAgain = false;
  };

  /// The card is built hidden; `popup` shows it. A missing or damaged document gives an empty stage.
  CharacterCard(lib::Context& ctx, const Look&, const CharacterSource&, const CardExits&);

  void greet() { monster_->playAction("greeting1"); }

  lib::Context& ctx_;
  std::shared_ptr<LayoutNode> layout_;
  std::shared_ptr<SpineMonster> monster_;

 private:
  void addCharacter(const CharacterSource&, std::vector<std::string> actions);
  void wireButtons(const PsdUiManager&, const CardExits&, bool playsAgain);
};

}  // namespace app
