/*
 * Puts the game together from its layers and passes each frame's time on to the rhythm, the throw
 * and the time bar.
 */
#include "app/games/hide_and_shoot/game.hpp"

#include "app/games/level_actions.hpp"

namespace app::hide_and_shoot {

constexpr double gameTime = 90'000;  // ms
constexpr int shelterTag = 1;        // marks the sprites of the level at which characters appear

ShootGame::ShootGame(const GameSetup& setup) : HideGame(setup, gameTime, "assets/images/scene/game/sky.jpg") {}

void ShootGame::onCreate() {
  bkgGroup->insert(LayoutLoader::createLayoutNode("game_hide_and_shoot"));
  scene_.emplace(context, *mainGroup, "level_shoot03",
                 levels::LevelSceneOptions{.name = "shoot", .actions = levelActions()});
  mainGroup->insert(LayoutLoader::createLayoutNode("game_hide_and_shoot_front"));
  // Added after the front scenery, so tomatoes and splashes are drawn over it. The manager must
  // exist before gamePlay_, which keeps a reference to it.
  auto& shootGroup = *mainGroup->add<engine::Group>();
  shootGroup.name = "shootGroup";
  shooter_ = mainGroup->add<Shooter>(context, shootGroup);
  enemyMgr_.emplace(context, shootGroup, *scoreBar, chooseRoles(character));
  gamePlay_.emplace(*enemyMgr_, scene_->spritesWithTag(shelterTag));
  shooter_->listen<Shooter::ShootEnd>([this](auto& landing) { enemyMgr_->check(landing.point); });
}

void ShootGame::onFrame(double delta) {
  // This goes first, so a character whose time ends in this frame can no longer be hit by a tomato
  // landing in it.
  gamePlay_->update(delta);
  shooter_->update(delta);
  timeBar->update(delta);
}

}  // namespace app::hide_and_shoot
