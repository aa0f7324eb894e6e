#include "app/popups/character_card.hpp"

#include "app/character/draw_config.hpp"
#include "app/character/game_character.hpp"
#include "app/popups/entry.hpp"
#include "engine/touch/touch.hpp"

namespace app {

CharacterCard::CharacterCard(lib::Context& ctx, const Look& look, const CharacterSource& source)
    : LayoutPopup(ctx, look.layoutName, look.backdrop) {
  constexpr double margin = 100, roomToJump = 240;
  setVisible(false);
  const auto place = layout_->getChild<engine::Group>("role");
  const LayoutElement& info = infoOf(*place);
  const auto window = place->add<engine::Container>(info.width, info.height + roomToJump);
  monster_ =
      loadCharacter(*window, source, {.noCanvas = true, .noColor = true, .useThumb = drawConfig().useSmallSizeImage});
  monster_->setScale(monster_->scaleToFit({info.width - margin, info.height - margin}));
  monster_->listen<engine::TouchEvent>([this, actions = look.actions, played = 0u](engine::TouchEvent& touch) mutable {
    if (touch.phase != engine::TouchPhase::began) return false;
    monster_->playAction(actions[played++ % actions.size()]);
    return true;
  });
}

void CharacterCard::addExits(const CardExits& exits) {
  addPoppingButton("back", exits.back);
  addPoppingButton("edit", exits.edit);
  addButton("game", [this, play = exits.play] {
    Entry::open(ctx_, *parent(), *layout_->getChild("game"), {.gotoGameCallBack = play});
  });
}

}  // namespace app
