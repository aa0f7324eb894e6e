#pragma once
// The screen in which every mini-game runs. It builds the game behind the curtain, starts it when the curtain is open,
// owns the pause popup, and takes the three ways out: back, to the editor, and into a new game.

#include "app/games/mini_game.hpp"
#include "app/screens/my_scene.hpp"
#include "app/screens/overlays.hpp"

namespace app {

class SceneGame : public SceneWith<GameParams> {
 public:
  explicit SceneGame(GameTable games) : games_(std::move(games)) {}

  /// Pauses the game behind the pause popup, unless a popup has paused it already.
  void pauseGame();
  /// Leaves for the screen that the child came from.
  void back();
  /// Leaves for the editor, with this character.
  void edit();
  /// Builds a game anew: the one of that name, or without a name the current one. If that fails, the error is reported
  /// and the child lands on the home screen.
  void restart(const std::string& gameName = {});

 private:
  void onCreate() override;
  void onHide() override { clear(); }
  void onDestroy() override;

  /// Builds a game, and opens the curtain after `curtainDelay` ms.
  void buildGame(const std::string& gameName, double curtainDelay);
  void startGame();
  /// Ends the game, if there is one, and removes all that it shows.
  void clear();

  const GameTable games_;
  const GameInfo* current_ = nullptr;
  PerVisit<lib::SoundSet> sounds_{*this};  // keeps the games' sounds loaded from one game to the next
  PerVisit<NoSnow> noSnow_{*this};         // set during a dance game
  std::shared_ptr<engine::Group> gameGroup_;
  std::unique_ptr<MiniGame> game_;
};

}  // namespace app
