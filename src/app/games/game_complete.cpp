#include "app/games/game_complete.hpp"

#include "lib/app.hpp"

namespace app {

GameComplete::GameComplete(lib::Context& ctx, const CharacterSource& character, const CardExits& exits)
    : CharacterCard(
          ctx, {.layoutName = "game_complete", .dims = true, .actions = {"scare", "scare2", "greeting", "greeting2"}},
          character, exits) {
  name = "gameEnd";
  monster_->stopUpdate();
}

void GameComplete::start() {
  popup();
  monster_->startUpdate();
  sounds_.emplace("play");
  lib::app().sounds->play("play_game_finish");
  ctx_.timerMgr.setTimeout(300, [this] { greet(); });
}

}  // namespace app
