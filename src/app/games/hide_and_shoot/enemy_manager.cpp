/*
 * Lends characters from a fixed cache to shelters and takes them back after a hit, a throw or the
 * end of their time. createAnimal picks a free entry, place builds its container below the
 * shelter, and a transition lifts the character. From then on canBeHit is the shared switch:
 * update, check and hideAllEnemies end a stay only where it is set, and clear it at once, so that
 * one of them alone decides how the stay ends. Every stay closes in clearTarget, which frees the
 * entry. The callbacks hold references into rolesCache_, so that vector must not grow after the
 * constructor.
 */
#include "app/games/hide_and_shoot/enemy_manager.hpp"

#include <algorithm>

#include "app/character/game_character.hpp"
#include "app/games/hide_and_shoot/sounds.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/math/geometry.hpp"

namespace app::hide_and_shoot {
namespace {

constexpr int pointsPerHit = 10;
// The live time already runs during the rise, so of 5000 ms a character is out for about 4700.
constexpr double riseTime = 300, usualLiveTime = 5000, shortLiveTime = 4000;  // ms

}  // namespace

EnemyManager::EnemyManager(lib::Context& ctx, engine::Group& shootGroup, ScoreBar& scoreBar,
                           const std::vector<CharacterSource>& sources)
    : ctx_(ctx), shootGroup_(shootGroup), scoreBar_(scoreBar), tomatoes_(ctx, shootGroup) {
  for (const CharacterSource& source : sources)
    clearTarget(rolesCache_.emplace_back(spawnCharacter(ctx, shootGroup, source)));
}

bool EnemyManager::isFull(const engine::DisplayObject& shelter) const {
  return std::ranges::count(roles_, &shelter, &Enemy::shelter) > 0;
}

EnemyManager::Enemy& EnemyManager::spawnFromCache() {
  std::vector<Enemy*> free;
  for (Enemy& enemy : rolesCache_)
    if (!enemy.shelter) free.push_back(&enemy);
  // An entry without a shelter is free. The caller must have checked hasFreeCharacter(), since an
  // empty list leaves nothing to draw from.
  Enemy& enemy = *free.at(lib::randomInt(0, free.size() - 1));
  recall(*enemy.role);
  roles_.push_back(&enemy);
  return enemy;
}

void EnemyManager::createAnimal(engine::DisplayObject& shelter, bool canThrown) {
  Enemy& enemy = spawnFromCache();
  // Only a draw from 61 to 100 counts, so about 40 in 100 of those able to throw leave a second
  // earlier.
  const bool inHurry = canThrown && enemy.canShoot() && lib::randomInt(1, 100) > 60;
  enemy.liveTime = inHurry ? shortLiveTime : usualLiveTime;
  place(enemy, shelter);
  enemy.role->playAction("show1", {.loop = true});
  // This has to follow place, which sets both ends of the way: it starts at hidePos and ends where
  // the character stands now.
  ctx_.transMgr.from(*enemy.role, {.time = riseTime,
                                   .easing = engine::Easing::outQuad,
                                   .x = enemy.hidePos.x,
                                   .y = enemy.hidePos.y,
                                   .onComplete = [&enemy](auto&) { enemy.canBeHit = true; }});
}

/// Stands the character where it shows, behind whatever covers the shelter.
void EnemyManager::place(Enemy& enemy, engine::DisplayObject& shelter) {
  SpineMonster& role = *enemy.role;
  const engine::Size room{shelter.width() * std::abs(shelter.xScale()), shelter.height() * std::abs(shelter.yScale())};
  role.setScale(role.scaleToFit(room));
  const double width = role.initRect().width * role.xScale(), height = role.initRect().height * role.yScale();
  const int tilt = lib::randomInt(-10, 10);

  enemy.shelter = &shelter;
  // Long arms that hang down at rest reach far out when the character waves.
  const double roomToWave = std::max(128.0, 2 * height);
  enemy.container = std::make_shared<engine::Container>(width + roomToWave, room.height + 64);
  enemy.container->setPosition(shelter.position());
  enemy.container->setRotation(shelter.rotation() + tilt);
  enemy.container->insert(enemy.role);
  shelter.parent()->insertBelow(shelter, enemy.container);

  // A low character stands lower, but never so low that the scenery would hide its face.
  const double sunk = role.findTarget("body") ? std::min(room.height - height, height / 4) : 0;
  const engine::Point down = lib::rotateAboutPoint({0, 1}, {}, tilt);
  // In a room 200 high, a character 160 high with a body is moved by min(40, 40) = 40, and hidePos
  // lies another 120 along the same line.
  role.setPosition(down * sunk);
  enemy.hidePos = role.position() + down * (0.6 * room.height);
}

void EnemyManager::update(double delta) {
  for (Enemy* enemy : roles_) {
    enemy->liveTime -= delta;
    // Time can run out while canBeHit is false, during the rise or after a hit. A rising character
    // then leaves as soon as it is out. Clearing the flag below makes this happen once, although
    // liveTime stays below zero in the frames that follow.
    if (enemy->liveTime > 0 || !enemy->canBeHit) continue;
    enemy->canBeHit = false;
    if (enemy->canShoot())
      enemyThrow(*enemy);
    else
      enemyHide(*enemy);
  }
}

/// Plays the throw, whose event "shot" lets the tomato go.
void EnemyManager::enemyThrow(Enemy& enemy) {
  const auto onEvent = [this, &enemy](auto&, const engine::skeleton::Event& event) {
    // An animation may send the event more than once, but a stay has one tomato.
    if (event.name != "shot" || enemy.hasThrown) return;
    enemy.hasThrown = true;
    enemyShoot(enemy);
  };
  const auto onComplete = [this, &enemy] {
    // Without the event no tomato will land and call enemyHide, so the end of the animation has to
    // do it.
    if (!enemy.hasThrown) enemyHide(enemy);
  };
  if (enemy.role->spine().findAnimation("throw1"))
    enemy.role->playAction("throw1", {.onComplete = onComplete, .onEvent = onEvent});
  else
    enemyHide(enemy);
}

/// The tomato flies from the left hand at the screen, where it leaves a large splash.
void EnemyManager::enemyShoot(Enemy& enemy) {
  const auto& screen = lib::app().screen;
  // The hand is there because update calls enemyThrow only after canShoot() has found it.
  const engine::Bounds hand = enemy.role->findTarget("handL")->contentBounds();
  const engine::Point to{screen.cx + lib::randomInt(-600, 600), screen.cy + lib::randomInt(-800, 800)};
  const auto land = [this, &enemy, to](engine::DisplayObject& tomato) {
    tomato.remove();
    tomatoes_.splash(to, 0.8, 5000);
    // The character stays out until its tomato has landed, and its shelter stays full as long.
    enemyHide(enemy);
  };
  // The flight takes half a millisecond for each unit between the character and the lower edge:
  // 1000 units give 500 ms, and anything under 400 gives the minimum of 200. Growing from 0.2 to
  // 1.25 makes the tomato seem to come closer.
  ctx_.transMgr.to(*tomatoes_.add({hand.xMin, hand.yMax}, 0.2),
                   {.time = std::max((screen.b - enemy.role->toContent({}).y) * 0.5, 200.0),
                    .x = to.x,
                    .y = to.y,
                    .xScale = 1.25,
                    .yScale = 1.25,
                    .rotation = lib::randomInt(360, 720),
                    .onComplete = land});
}

void EnemyManager::enemyHide(Enemy& enemy) {
  enemy.canBeHit = false;
  const auto onSunk = [this, &enemy](auto&) { clearTarget(enemy); };
  ctx_.transMgr.to(*enemy.role, {.time = riseTime, .x = enemy.hidePos.x, .y = enemy.hidePos.y, .onComplete = onSunk});
}

void EnemyManager::hideAllEnemies() {
  for (Enemy* enemy : roles_)
    if (enemy->canBeHit) enemyHide(*enemy);
}

void EnemyManager::check(engine::Point point) {
  // Where characters overlap, the one placed earliest is hit, since roles_ keeps the order of
  // placing.
  const auto found = std::ranges::find_if(
      roles_, [&](const Enemy* enemy) { return enemy->canBeHit && enemy->role->contentBounds().contains(point); });
  if (found == roles_.end()) return;
  Enemy& enemy = **found;
  // From here neither a second tomato nor the end of its time can touch this character, while the
  // hit animation has 500 ms to play before the fade.
  enemy.canBeHit = false;
  ++hitCount_;
  playSound(lib::randomInt(0, 1) ? "hit1" : "hit2");
  scoreBar_.addScore(pointsPerHit, enemy.role->toContent({}), shootGroup_);
  enemy.role->playAction(lib::randomInt(0, 1) ? "hit1" : "hit2");
  ctx_.timerMgr.setTimeout(500, [this, &enemy] { enemyFade(enemy); });
}

/// Fades one picture of the character: if it faded itself, its parts would shine through each other.
void EnemyManager::enemyFade(Enemy& enemy) {
  const auto picture = engine::run().textures->makeCanvas(enemy.container->width(), enemy.container->height(),
                                                          engine::run().screen.ratio);
  // The character moves into the canvas only to be drawn. Once rendered, it goes back to
  // shootGroup, and the picture takes its place in the container, so the order of these steps
  // matters.
  picture->list().insert(enemy.role);
  picture->render();
  shootGroup_.insert(enemy.role);
  retire(*enemy.role);
  const auto onFaded = [this, &enemy](auto&) { clearTarget(enemy); };
  ctx_.transMgr.to(*enemy.container->add<engine::Image>(picture), {.time = 300, .alpha = 0, .onComplete = onFaded});
}

/// Takes the character out of its shelter and back into the cache.
void EnemyManager::clearTarget(Enemy& enemy) {
  std::erase(roles_, &enemy);
  // The character leaves the container before that is removed, because it will be lent again. When
  // called from the constructor there is no container yet.
  shootGroup_.insert(enemy.role);
  retire(*enemy.role);
  if (enemy.container) enemy.container->remove();
  // With shelter null again, spawnFromCache can pick this entry.
  enemy = {enemy.role};  // resets all other fields
}

}  // namespace app::hide_and_shoot
