#include "app/games/hide_game.hpp"

#include "lib/app.hpp"

namespace app {

HideGame::HideGame(const GameSetup& setup, double gameTime, const std::string& background)
    : MiniGame(setup),
      bkg(lib::addFullScreenBackground(*bkgGroup, background)),
      timeBar(container.add<TimeBar>(gameTime)),
      scoreBar(container.add<ScoreBar>(context)) {
  timeBar->setPosition(lib::app().screen.cx, lib::app().screen.t + timeBar->height());
  timeBar->listen<TimeBar::TimeIsUp>([this](auto&) { finish(); });
  const auto add = uiMgr.getChild("add");
  scoreBar->setPosition(add->x() + scoreBar->find("score")->width() / 2, add->y());
}

}  // namespace app
