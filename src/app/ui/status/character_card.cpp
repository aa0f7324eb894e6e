/*
 * Builds a popup around a layout: the constructor covers the screen behind, centres the layout,
 * puts the character on its "role" placeholder and wires the buttons to the given exits. The exits
 * are copied into the button callbacks, so the caller's struct may go after construction. Touches
 * on the character step through its list of actions.
 */
#include "app/ui/status/character_card.hpp"

#include "app/games/game_character.hpp"
#include "app/lib/widget_helper.hpp"
#include "app/ui/status/gallery_entry_select.hpp"
#include "lib/app.hpp"
#include "lib/system/callback.hpp"
#include "lib/system/touch_manager.hpp"

namespace app {

CharacterCard::CharacterCard(lib::Context& ctx, const Look& look, const CharacterSource& character,
                             const CardExits& exits)
    : Trans(ctx), ctx_(ctx) {
  setVisible(false);
  if (look.dims)
    lib::addDimmer(*this);
  else
    lib::addTouchBlocker(*lib::newTouchArea(*this, lib::app().screen.bounds()));
  // Needed only while building: the callbacks wired through it hold the card and the button, not
  // `ui`.
  const PsdUiManager ui(ctx, *this, look.layoutName, true);
  layout_ = ui.getLayout();
  layout_->centering();
  layout_->setPosition(lib::app().screen.cx, lib::app().screen.cy);
  extend(layout_);
  addCharacter(character, look.actions);
  wireButtons(ui, exits, look.playsAgain);
}

void CharacterCard::addCharacter(const CharacterSource& source, std::vector<std::string> actions) {
  constexpr double margin = 100, roomToJump = 240;
  const auto place = layout_->getChild<engine::Group>("role");
  const LayoutElement& info = infoOf(*place);
  // The container clips, so it is higher than the placeholder. A role of 300 by 400 gets a window
  // of 300 by 640, while the character is fitted into 200 by 300.
  const auto window = place->add<engine::Container>(info.width, info.height + roomToJump);
  monster_ = spawnCharacter(*window, source, {.noCanvas = true, .noColor = true});
  monster_->setScale(monster_->scaleToFit({info.width - margin, info.height - margin}));
  monster_->listen<engine::TouchEvent>([this, actions, played = 0u](engine::TouchEvent& touch) mutable {
    if (touch.phase != engine::TouchPhase::began) return false;
    // The counter lives in the callback and wraps round: two actions play as 0, 1, 0. The list
    // must not be empty, since its size is the divisor.
    monster_->playAction(actions[played++ % actions.size()]);
    return true;
  });
}

void CharacterCard::wireButtons(const PsdUiManager& ui, const CardExits& exits, bool playsAgain) {
  const auto wire = [&](const char* key, const std::function<void()>& call) {
    ui.registerButtonAction(
        key, [this, &button = *ui.getChild(key), call] { WidgetHelper::releaseAnimate(ctx_, button, call); });
  };
  wire("back", exits.back);
  wire(playsAgain ? "brush" : "edit", exits.edit);
  if (playsAgain) return wire("again", [play = lib::Callback<const std::string&>(exits.play)] { play(""); });
  ui.registerButtonAction("game", [this, &button = *ui.getChild("game"), play = exits.play] {
    // The entry popup joins the card's parent, not the card. Without an editCall it hides its own
    // edit button.
    Entry::open(ctx_, *parent(), button, {.gotoGameCallBack = play});
  });
}

}  // namespace app
