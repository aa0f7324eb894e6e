#include "app/games/game_complete.hpp"

#include <array>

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
  popUpButtons();
  monster_->startUpdate();
  ctx_.timerMgr.setTimeout(300,
                           [this] { monster_->playAction(version_ == Version::usual ? "greeting1" : "greeting"); });
  if (version_ == Version::quiet) return;
  sounds_.emplace("play");
  lib::app().sounds->play("play_game_finish");
}

void GameComplete::popUpButtons() {
  const std::array buttons =
      version_ == Version::usual ? std::array{"back", "edit", "game"} : std::array{"back", "brush", "again"};
  double delay = 900;
  for (const char* button : buttons) {
    ctx_.transMgr.from(
        *layout_->getChild(button),
        {.time = 500, .delay = delay, .easing = engine::Easing::outElastic, .xScale = 0.01, .yScale = 0.01});
    delay += 100;
  }
}

}  // namespace app
