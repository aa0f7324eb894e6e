#include "app/games/game_over_ui.hpp"

namespace app {

GameOverUi::GameOverUi(lib::Context& ctx, const CharacterSource& character, const CardExits& exits)
    : CharacterCard(ctx,
                    {.layoutName = "game_over_ui",
                     .dims = true,
                     .actions = {"scare", "scare2", "greeting", "greeting2"},
                     .playsAgain = true},
                    character, exits) {
  name = "gameOver";
  monster_->stopUpdate();
}

void GameOverUi::start() {
  popup();
  monster_->startUpdate();
  ctx_.timerMgr.setTimeout(300, [this] { monster_->playAction("greeting"); });
}

}  // namespace app
