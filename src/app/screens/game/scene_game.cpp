#include "app/screens/game/scene_game.hpp"

#include "app/popups/pause.hpp"
#include "app/screens/loading.hpp"

namespace app {

void SceneGame::onCreate() {
  sounds_.emplace(MiniGame::soundSet);
  gameGroup_ = view().add<engine::Group>();
  buildGame(info.gameName, 200);
}

void SceneGame::onDestroy() {
  clear();
  gameGroup_.reset();
}

void SceneGame::buildGame(const std::string& gameName, double curtainDelay) {
  current_ = &findGame(games_, gameName);
  if (current_->isDance)
    noSnow_.emplace();
  else
    noSnow_.reset();

  const PsdUiManager uiMgr(*this, *gameGroup_, "game_buttons", true);
  uiMgr.registerButtonAction("pause", [this] { pauseGame(); });
  const CardExits exits{.back = [this] { back(); },
                        .edit = [this] { edit(); },
                        .play = [this](const std::string& name) { restart(name); }};
  game_ = createGame(*current_, {*gameGroup_, uiMgr, info.character, exits});
  timerMgr.setTimeout(curtainDelay, [this] { Loading::destroy(guard([this] { startGame(); })); });
}

void SceneGame::startGame() {
  // The curtain has just set the snow going again.
  if (const auto& snow = overlays().noise; snow && current_->isDance) snow->pause();
  game_->start();
}

void SceneGame::pauseGame() {
  if (game_->isManualPaused()) return;
  game_->manualPause();
  const Pause::Calls calls{.cancelCall = [this] { game_->manualResume(); },
                           .backCall = [this] { back(); },
                           .restartCall = [this] { restart(); },
                           .editCall = [this] { edit(); }};
  view().add<Pause>(*this, calls)->popup({.time = 600, .easing = engine::Easing::outElastic});
}

void SceneGame::back() { Loading::leaveFor(getGameBackScene(info.pageNo)); }

void SceneGame::edit() { Loading::leaveFor(SceneInfo::draw(info.pageNo, SceneData::reedit(info.character))); }

void SceneGame::restart(const std::string& gameName) {
  // The curtain reports a failure in its callback and goes home.
  Loading::start(guard([this, name = gameName.empty() ? current_->name : gameName] {
    clear();
    buildGame(name, 100);
  }));
}

void SceneGame::clear() {
  end();
  if (game_) engine::protect([this] { game_->exit(); });
  if (gameGroup_) gameGroup_->clear();
  game_.reset();
}

}  // namespace app
