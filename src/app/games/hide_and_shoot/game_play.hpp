#pragma once
// Who takes part in hide-and-shoot, and the rhythm in which they appear.

#include <vector>

#include "app/games/hide_and_shoot/enemy_manager.hpp"
#include "lib/core/counter.hpp"

namespace app::hide_and_shoot {

/// Returns the six characters of a game: the child's own, four course samples, and another readable work of the
/// child's. While there are no more than two saved works, or no such other, the sixth is the child's own again.
std::vector<CharacterSource> chooseRoles(const CharacterSource& own);

/// On every beat a character rises in a random shelter, unless that one is full. Beats come 1.3 to 3 seconds apart at
/// first, and ever faster until the child has hit 25 characters.
class GamePlay {
 public:
  using Shelters = std::vector<std::shared_ptr<engine::DisplayObject>>;
  /// Throws when there is no shelter.
  GamePlay(EnemyManager&, Shelters);

  /// Lets `delta` ms of play pass.
  void update(double delta);

 private:
  /// Lets a character rise in a random shelter, unless that one is full.
  void randomRole();

  EnemyManager& enemyMgr_;
  const Shelters shelters_;
  lib::CircularCounter beats_{80, 180};
  bool canThrown_ = false;  // false until the first character has come
};

}  // namespace app::hide_and_shoot
