#include "app/games/dancing/dance_game.hpp"

#include "app/popups/dancer_gallery_manager.hpp"
#include "engine/audio/audio.hpp"
#include "engine/run.hpp"

namespace app::dancing {

DanceGame::DanceGame(const GameSetup& setup, SongCursor& cursor, Transition transition)
    : MiniGame(setup), cursor_(cursor), transition_(transition), beats_(readBeats(cursor.current().tempoFile)) {}

void DanceGame::onCreate() {
  bkgMgr_.emplace(*bkgGroup);
  const auto playGroup = mainGroup->add<engine::Group>();
  playGroup->name = "playGroup";
  dancerMgr_.emplace(context, *playGroup, character, transition_, cursor_.current().tempo);
  addPicker();
}

void DanceGame::addPicker() {
  const auto picker = std::make_shared<DancerGalleryManager>(pickerContext_);
  container.insertAbove(*uiMgr.getLayout(), picker);
  picker->setVisible(false);
  picker->addOnCancelListener([this] { manualResume(); });
  picker->addOnSelectListener([this](const Work& work) {
    manualResume();
    dancerMgr_->addDancer(work.source());
    if (!inBeatRun_) dancerMgr_->standBy();
    uiMgr.getChild("add")->setVisible(!dancerMgr_->isFull());
  });
  uiMgr.getChild("add")->setVisible(true);
  uiMgr.registerButtonAction("add", [this, picker] {
    if (isManualPaused()) return;
    manualPause();
    picker->show();
  });
}

void DanceGame::onStart() {
  dancerMgr_->standBy();
  song_ = playMusic(cursor_.current().soundKey, 0, [this] { finish(); });
  cursor_.advance();
  if (song_) return;
  constexpr double silentOutro = 2000;
  context.timerMgr.setTimeout((beats_.empty() ? 0 : beats_.back().time) + silentOutro, [this] { finish(); });
}

void DanceGame::onFrame(double delta) {
  clock_.advance(delta, song_ ? engine::run().audio->position(song_->channel()) : std::nullopt);
  if (inBeatRun_) stepBeatRun(delta);
}

void DanceGame::stepBeatRun(double delta) {
  const auto hasBeatsToAnnounce = [this] { return upcomingBeat_ + 1 < beats_.size(); };
  if (!hasBeatsToAnnounce()) {
    inBeatRun_ = false;
    dancerMgr_->standBy();
    return;
  }
  bkgMgr_->update(delta);
  while (hasBeatsToAnnounce() && beats_[upcomingBeat_].time - songTime() < leadTime) onBeat(beats_[upcomingBeat_++]);
  if (const auto move = std::exchange(requestedMove_, std::nullopt))
    dancerMgr_->dance(*move, upcomingBeat_ > 0 ? std::optional(beats_[upcomingBeat_ - 1].mlen) : std::nullopt);
}

}  // namespace app::dancing
