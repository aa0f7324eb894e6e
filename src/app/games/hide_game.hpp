#pragma once
// What hide-and-seek and hide-and-shoot have in common: a picture behind them, a time bar whose end is the end of the
// game, and a score bar in the place of the button "add". Both bars stay bright above the completion popup.

#include "app/games/mini_game.hpp"
#include "app/games/score_bar.hpp"
#include "app/games/time_bar.hpp"

namespace app {

class HideGame : public MiniGame {
 protected:
  static constexpr const char* wall = "assets/psd/loading/images/bg.jpg";

  /// `gameTime` is in ms. It passes only through `timeBar->update`. The picture `background` covers the screen.
  HideGame(const GameSetup&, double gameTime, const std::string& background = wall);

  const std::shared_ptr<engine::Image> bkg;
  const std::shared_ptr<TimeBar> timeBar;
  const std::shared_ptr<ScoreBar> scoreBar;
};

}  // namespace app
