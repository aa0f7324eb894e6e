#pragma once
// Hide-and-shoot. Characters peek out from behind the hedges and fences of a garden, and the child throws tomatoes at
// them for 90 seconds. One that is not hit in time throws back.

#include <optional>

#include "app/games/hide_and_shoot/game_play.hpp"
#include "app/games/hide_and_shoot/shooter.hpp"
#include "app/games/hide_game.hpp"
#include "levels/level_scene.hpp"

namespace app::hide_and_shoot {

class ShootGame : public HideGame {
 public:
  explicit ShootGame(const GameSetup&);

 private:
  void onCreate() override;
  void onStart() override { playMusic("game_shoot_bg"); }
  void onFrame(double delta) override;
  void onExit() override { scene_.reset(); }

  std::optional<levels::LevelScene> scene_;
  std::shared_ptr<Shooter> shooter_;
  std::optional<EnemyManager> enemyMgr_;
  std::optional<GamePlay> gamePlay_;
};

}  // namespace app::hide_and_shoot
