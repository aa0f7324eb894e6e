/*
 * Sets up what the hosted games share and looks after their music and their end. The constructor
 * stacks the layers and ties the music channel to the signals for pause, resume and exit.
 * `createGame` makes a game from its table row and calls `create`, and `finish` later pauses it
 * and opens the completion popup.
 */
#include "app/games/mini_game.hpp"

#include <algorithm>

#include "engine/audio/audio.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

namespace app {

MiniGame::MiniGame(const GameSetup& setup)
    : BaseGame(setup.container, soundSet),
      character(setup.character),
      uiMgr(setup.uiMgr),
      bkgGroup(container.add<engine::Group>()),
      mainGroup(container.add<engine::Group>()) {
  // The order of adding is the order of drawing: after the two groups, before the completion
  // popup.
  container.insert(uiMgr.getLayout());
  uiMgr.getChild("add")->setVisible(false);
  gameEnd_ = container.add<GameComplete>(context, character, setup.exits);
  context.signals.listen("game_pause", [this] { pauseBg(); });
  context.signals.listen("game_resume", [this] { resumeBg(); });
  context.signals.listen("game_exit", [] { engine::run().audio->stop(musicChannel); });
}

void MiniGame::finish() {
  if (gameEnd_->visible()) return;
  if (isManualPaused()) {  // a finger has opened a popup in the same moment
    // Waits for the resume and then for one more timer turn, so that the new pause does not begin
    // while the resume is still being announced. `finish` then checks everything afresh.
    context.signals.listenOnce("game_resume", [this] { context.timerMgr.setTimeout(0, [this] { finish(); }); });
    return;
  }
  manualPause();
  gameEnd_->start();
}

lib::SoundControllerRef MiniGame::playMusic(const std::string& key, int loops, std::function<void()> onPlayedOut) {
  // Replaces the set of the music played before, so one piece at a time is held.
  music_.emplace(key);
  // A stopped sound calls back a turn later, when the game may be gone.
  const auto onEnd = context.guard([onPlayedOut](bool completed) {
    if (completed && onPlayedOut) onPlayedOut();
  });
  return lib::app().sounds->play(
      key, {.volume = 0.7, .channel = musicChannel, .loops = loops, .fadein = musicFadeInTime, .callback = onEnd});
}

void MiniGame::pauseBg() { engine::run().audio->pause(musicChannel); }
void MiniGame::resumeBg() { engine::run().audio->resume(musicChannel); }
void MiniGame::seekBg(double time) { engine::run().audio->seek(musicChannel, time); }

const GameInfo& findGame(const GameTable& games, const std::string& name) {
  const auto found = std::ranges::find(games, name, &GameInfo::name);
  if (found == games.end()) throw engine::Error("There is no game \"" + name + "\"");
  return *found;
}

std::unique_ptr<MiniGame> createGame(const GameInfo& info, const GameSetup& setup) {
  lib::SoundManager().stopCommonBg();
  std::unique_ptr<MiniGame> game;
  try {
    game = info.make(setup);
    game->create();
  } catch (...) {
    // `game` is null when `make` itself threw. Even then its constructor may have filled the
    // container, which is why that is cleared in both cases.
    if (game) game->exit();
    setup.container.clear();
    throw;
  }
  return game;
}

}  // namespace app
