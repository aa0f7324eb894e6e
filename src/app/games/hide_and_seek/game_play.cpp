#include "app/games/hide_and_seek/game_play.hpp"

#include <algorithm>

#include "app/games/hide_and_seek/sounds.hpp"
#include "engine/run.hpp"
#include "engine/touch/touch.hpp"
#include "lib/core/random.hpp"

namespace app::hide_and_seek {
namespace {

constexpr double cheerTime = 1250;  // ms; the rest of the greeting needs more room than a window has
constexpr int pointsPerFind = 10;

/// Returns for how many ms a round's characters show themselves.
double showTime(size_t characters) { return std::clamp(characters * 1500.0, 3000.0, 7000.0); }

double leftOfScreen(const engine::DisplayObject& poster) { return lib::app().screen.l - poster.width(); }

}  // namespace

GamePlay::GamePlay(lib::Context& ctx, Scene& scene, EnemyManager& enemyMgr, engine::Group& tempGroup,
                   ScoreBar& scoreBar)
    : ctx_(ctx), scene_(scene), enemyMgr_(enemyMgr), tempGroup_(tempGroup), scoreBar_(scoreBar) {
  for (Shelter& shelter : scene.getShelters())
    shelter.frame().listen<engine::TouchEvent>([this, &shelter](engine::TouchEvent& event) {
      return event.phase == engine::TouchPhase::began && touch(shelter);
    });
}

void GamePlay::createRoundRole() {
  std::vector<Shelter*> shelters;
  for (Shelter& shelter : scene_.getShelters()) shelters.push_back(&shelter);
  std::ranges::shuffle(shelters, engine::run().random);
  round_.clear();
  for (const Enemy* enemy : enemyMgr_.draw(appearNum_)) {
    round_.push_back({enemy, shelters[round_.size()]});
    round_.back().shelter->admit(*enemy->role);
  }
  if (++roundNum_ == appearNum_) {
    appearNum_ = std::min(appearNum_ + 1, shelters.size());
    roundNum_ = 0;
  }
}

void GamePlay::showCurrentRoundRole() {
  createRoundRole();
  ctx_.timerMgr.setTimeout(800, [this] {
    playSound("ready");
    for (const Hider& hider : round_) {
      hider.enemy->role->playAction("greeting1");
      hider.shelter->open();
    }
    ctx_.timerMgr.setTimeout(cheerTime, [this] {
      for (const Hider& hider : round_) hider.enemy->role->spine().resetAnimation(200);
    });
    ctx_.timerMgr.setTimeout(showTime(round_.size()), [this] { hideRoundRole(); });
  });
}

void GamePlay::hideRoundRole() {
  for (const Hider& hider : round_) hider.shelter->close();
  ctx_.timerMgr.setTimeout(800, [this] {
    playSound("go");
    isSearching_ = true;
    createShowFrame(0);
  });
}

void GamePlay::createShowFrame(size_t wanted) {
  roundIndex_ = wanted;
  poster_ = scene_.createWanted(tempGroup_);
  auto& place = *poster_->getChild<engine::Group>("role");
  round_[wanted].enemy->addPicture(ctx_, place, {infoOf(place).width, infoOf(place).height});
  poster_->setRotation(lib::randomInt(-5, 5));
  const auto unlock = [this](auto&) {
    if (!round_.back().hasBeenHit) isLocked_ = false;
  };
  ctx_.transMgr.from(
      *poster_, {.time = 600, .easing = engine::Easing::outElastic, .x = leftOfScreen(*poster_), .onComplete = unlock});
}

void GamePlay::hideShowFrame() {
  const auto showNext = [this](engine::DisplayObject& poster) {
    poster.remove();
    if (!isLastWanted()) createShowFrame(roundIndex_ + 1);
  };
  ctx_.transMgr.to(*poster_, {.time = 200, .x = leftOfScreen(*poster_), .onComplete = showNext});
}

bool GamePlay::touch(const Shelter& shelter) {
  if (isLocked_) return false;
  Hider& wanted = round_[roundIndex_];
  if (&shelter != wanted.shelter || wanted.hasBeenHit) return false;
  showTheRoleToFound(wanted);
  return true;
}

void GamePlay::showTheRoleToFound(Hider& hider) {
  playSound("yes");
  hider.hasBeenHit = true;
  isLocked_ = isLastWanted();
  hider.shelter->open([this, &role = *hider.enemy->role] {
    if (isLastWanted()) endRound();
    ctx_.timerMgr.setTimeout(1200, [this] { hideShowFrame(); });
    scoreBar_.addScore(pointsPerFind, tempGroup_.toLocal(role.toContent({})), tempGroup_);
    role.playAction("greeting1");
    role.queueAnim("defaultmi", {.loop = true, .delay = 300});
  });
}

void GamePlay::endRound() {
  isSearching_ = false;
  ctx_.timerMgr.setTimeout(2000, [this] {
    for (const Hider& hider : round_) hider.shelter->close([enemy = hider.enemy] { retire(*enemy->role); });
    ctx_.timerMgr.setTimeout(500, [this] { showCurrentRoundRole(); });
  });
}

}  // namespace app::hide_and_seek
