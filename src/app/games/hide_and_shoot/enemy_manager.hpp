#pragma once
// The characters of hide-and-shoot. They are built once, wait in a cache, and are lent to a shelter for a while:
//
//   cached → rising → out → hit and fading, or sinking, or throwing and then sinking → cached
//
// A character can be hit only while it is out. Its shelter stays full until it is back in the cache.

#include <vector>

#include "app/character/spine_monster.hpp"
#include "app/games/hide_and_shoot/tomato.hpp"
#include "app/games/score_bar.hpp"

namespace app::hide_and_shoot {

class EnemyManager {
 public:
  /// Builds a character for each source. `shootGroup` lies unmoved over the screen, above the level; it holds the
  /// cached characters, their tomatoes and the flying points.
  EnemyManager(lib::Context&, engine::Group& shootGroup, ScoreBar&, const std::vector<CharacterSource>&);
  EnemyManager(const EnemyManager&) = delete;

  bool hasFreeCharacter() const { return roles_.size() < rolesCache_.size(); }
  bool isFull(const engine::DisplayObject& shelter) const;
  /// Lets a random cached character rise in the shelter, which must not be full. With `canThrown`, one that is able to
  /// throw may stay out for a shorter time.
  void createAnimal(engine::DisplayObject& shelter, bool canThrown);
  /// Counts the time of the characters that are out down by `delta` ms.
  void update(double delta);
  /// Hits the first character that is out and whose box holds this point of the screen, if there is one.
  void check(engine::Point);
  /// Lets every character that is out, and neither hit nor throwing, sink back.
  void hideAllEnemies();
  int hitCount() const { return hitCount_; }

 private:
  struct Enemy {
    std::shared_ptr<SpineMonster> role;
    // The other fields are set only while it is lent.
    engine::DisplayObject* shelter = nullptr;
    std::shared_ptr<engine::Container> container = {};  // clips it to the shelter
    engine::Point hidePos = {};                         // where it rises from, in the container's coordinates
    double liveTime = 0;                                // ms until it leaves
    bool canBeHit = false, hasThrown = false;

    bool canShoot() const { return role->canPlay() && role->findTarget("handL"); }
  };

  Enemy& spawnFromCache();
  void place(Enemy&, engine::DisplayObject& shelter);
  void enemyThrow(Enemy&);
  void enemyShoot(Enemy&);
  void enemyHide(Enemy&);
  void enemyFade(Enemy&);
  void clearTarget(Enemy&);

  lib::Context& ctx_;
  engine::Group& shootGroup_;
  ScoreBar& scoreBar_;
  Tomatoes tomatoes_;
  std::vector<Enemy> rolesCache_;
  std::vector<Enemy*> roles_;  // the lent ones, in the order of their placing
  int hitCount_ = 0;
};

}  // namespace app::hide_and_shoot
