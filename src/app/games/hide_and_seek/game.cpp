#include "app/games/hide_and_seek/game.hpp"

#include "app/games/hide_and_seek/sounds.hpp"
#include "engine/touch/touch.hpp"

namespace app::hide_and_seek {

constexpr double gameTime = 50'000;  // ms

HideAndSeek::HideAndSeek(const GameSetup& setup) : HideGame(setup, gameTime) {}

void HideAndSeek::onCreate() {
  // A tap that no hiding place takes falls through to the wall.
  bkg->listen<engine::TouchEvent>([](engine::TouchEvent& touch) {
    if (touch.phase != engine::TouchPhase::began) return false;
    playTogether("no");
    return true;
  });
  scene_.emplace(context, *mainGroup);
  auto& tempGroup = *mainGroup->add<engine::Group>();
  enemyMgr_.emplace(context, tempGroup, character, scene_->getShelters().size());
  gamePlay_.emplace(context, *scene_, *enemyMgr_, tempGroup, *scoreBar);
}

void HideAndSeek::onStart() {
  gamePlay_->start();
  playMusic("game_hide_and_seek_bg");
}

void HideAndSeek::onFrame(double delta) {
  if (gamePlay_->isSearching()) timeBar->update(delta);
}

}  // namespace app::hide_and_seek
