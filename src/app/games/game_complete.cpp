#include "app/games/game_complete.hpp"

#include "lib/app.hpp"

namespace app {

GameComplete::GameComplete(lib::Context& ctx, const CharacterSource& character, const CardExits& exits, Version version)
    : CharacterCard(ctx,
                    {.layoutName = version == Version::usual ? "game_complete" : "game_over_ui",
                     .backdrop = Backdrop::dim,
                     .actions = {"scare", "scare2", "greeting", "greeting2"}},
                    character),
      version_(version) {
  name = "gameEnd";
  monster_->stopUpdate();
  if (version == Version::usual) {
    addExits(exits);
  } else {
    addPoppingButton("back", exits.back);
    addPoppingButton("brush", exits.edit);
    addPoppingButton("again", [play = exits.play] { play(""); });
  }
}

void GameComplete::start() {
  popup();
  monster_->startUpdate();
  ctx_.timerMgr.setTimeout(300,
                           [this] { monster_->playAction(version_ == Version::usual ? "greeting1" : "greeting"); });
  if (version_ == Version::quiet) return;
  sounds_.emplace("play");
  lib::app().sounds->play("play_game_finish");
}

}  // namespace app
