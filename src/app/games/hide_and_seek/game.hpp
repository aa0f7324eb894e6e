#pragma once
// Hide-and-seek. Characters show themselves in the windows and the door of a house, curtains and door close, and a
// poster asks for one after the other. The child has 50 seconds of search to find as many as possible.

#include <optional>

#include "app/games/hide_and_seek/game_play.hpp"
#include "app/games/hide_game.hpp"

namespace app::hide_and_seek {

class HideAndSeek : public HideGame {
 public:
  explicit HideAndSeek(const GameSetup&);

 private:
  void onCreate() override;
  void onStart() override;
  void onFrame(double delta) override;

  std::optional<Scene> scene_;
  std::optional<EnemyManager> enemyMgr_;
  std::optional<GamePlay> gamePlay_;
};

}  // namespace app::hide_and_seek
