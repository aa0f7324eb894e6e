/*
 * Places the two bars and ends the game when the time bar runs out.
 */
#include "app/games/hide_game.hpp"

#include "lib/app.hpp"

namespace app {

HideGame::HideGame(const GameSetup& setup, double gameTime, const std::string& background)
    : MiniGame(setup),
      bkg(lib::addFullScreenBackground(*bkgGroup, background)),
      timeBar(container.add<TimeBar>(gameTime)),
      scoreBar(container.add<ScoreBar>(context)) {
  timeBar->setPosition(lib::app().screen.cx, lib::app().screen.t + timeBar->height());
  const auto add = uiMgr.getChild("add"), score = scoreBar->find("score");
  // Shifted by half the width of the score: a button at x = 100 and a score 60 wide give 130.
  scoreBar->setPosition(add->x() + score->width() / 2, add->y());
  timeBar->listen<TimeBar::TimeIsUp>([this, score](auto&) {
    finish();
    score->setScale(1);  // the end may stop it in the middle of a pulse
  });
}

}  // namespace app
