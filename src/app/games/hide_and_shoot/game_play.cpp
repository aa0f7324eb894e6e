/*
 * Chooses the cast and turns elapsed time into appearances. Each update first runs the beat, which
 * may send a character out, and then lets the manager count down those already there.
 */
#include "app/games/hide_and_shoot/game_play.hpp"

#include <algorithm>

#include "app/works/course.hpp"
#include "app/works/works.hpp"
#include "engine/run.hpp"

namespace app::hide_and_shoot {
namespace {

/// Returns another readable work of the child's, or `own` if there is none or there are no more than two works.
CharacterSource randomGallery(const CharacterSource& own) {
  std::vector<Work> works = Works::list();
  if (works.size() <= 2) return own;
  // After the shuffle, the first work that fits is a random one.
  std::ranges::shuffle(works, engine::run().random);
  const auto other = std::ranges::find_if(
      works, [&](const Work& work) { return work.source() != own && !work.document().info.empty(); });
  return other == works.end() ? own : other->source();
}

}  // namespace

std::vector<CharacterSource> chooseRoles(const CharacterSource& own) {
  std::vector<CharacterSource> roles = randomCourses(4);
  roles.insert(roles.begin(), own);
  roles.push_back(randomGallery(own));
  return roles;
}

GamePlay::GamePlay(EnemyManager& enemyMgr, Shelters shelters) : enemyMgr_(enemyMgr), shelters_(std::move(shelters)) {
  if (shelters_.empty()) throw engine::Error("The level has no shelter");
}

void GamePlay::update(double delta) {
  // The beat stands still while all characters are lent and goes on from there when one returns.
  if (enemyMgr_.hasFreeCharacter() && beats_.run(engine::Run::framesIn(delta))) randomRole();
  enemyMgr_.update(delta);
}

void GamePlay::randomRole() {
  auto& shelter = *shelters_[lib::randomInt(0, shelters_.size() - 1)];
  // A full shelter costs the whole beat: no other one is tried, and the rhythm does not speed up.
  if (enemyMgr_.isFull(shelter)) return;
  enemyMgr_.createAnimal(shelter, canThrown_);
  // The first character thus always gets the long live time.
  canThrown_ = true;
  if (enemyMgr_.hitCount() < 25) beats_.speedUp(2);
}

}  // namespace app::hide_and_shoot
