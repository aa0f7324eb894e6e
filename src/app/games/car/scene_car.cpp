#include "app/games/car/scene_car.hpp"

#include <algorithm>

#include "app/games/car/car_popups.hpp"
#include "app/games/car/road.hpp"
#include "app/screens/loading.hpp"
#include "engine/core/calls.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/texture_cache.hpp"

namespace app {

void SceneCar::onCreate() {
  if (info.work.folder.empty()) info.work = sampleCars().at(0);
  buildGame();
}

void SceneCar::onDestroy() {
  clear();
  lib::app().textures->clearPreload(popupPictures_);
}

void SceneCar::buildGame() {
  lib::app().config.game.current_level = info.levelID;
  gameGroup_ = view().add<engine::Group>();
  game_ = std::make_unique<CarGame>(CarGameSetup{.container = *gameGroup_->add<engine::Group>(),
                                                 .levelID = info.levelID,
                                                 .car = info.work,
                                                 .onGift = [this](engine::Point from) { openGift(from); },
                                                 .onFinish = [this] { openFinish(); },
                                                 .onFail = [this] { openFail(); },
                                                 .onSuspend = [this] { pauseGame(); }});
  game_->create();
  const PsdUiManager buttons(*this, *gameGroup_, "game_buttons", true);
  buttons.getChild("add")->setVisible(false);
  buttons.registerButtonAction("pause", [this] { pauseGame(); });
  Loading::destroy(guard([this] {
    game_->start();
    game_->startTracking();
    lib::app().textures->preload(popupPictures_);  // they are read during the ride
  }));
}

void SceneCar::clear() {
  end();
  if (game_) engine::protect([this] { game_->exit(); });
  if (gameGroup_) std::exchange(gameGroup_, nullptr)->remove();
  game_.reset();
}

// The ways out.

void SceneCar::restart() {
  Loading::start(guard([this] {
    clear();
    buildGame();
  }));
}

void SceneCar::takeNextRoad() {
  ++info.levelID;
  restart();
}

void SceneCar::takeNextCar() {
  const auto cars = sampleCars();
  const size_t next = std::ranges::find(cars, info.work) - cars.begin() + 1;
  info.work = cars.at(next < cars.size() ? next : 0);
  restart();
}

void SceneCar::leave() {
  Loading::leaveFor(info.isFromLevelSelect ? SceneInfo::level_select(info.pageNo, info.work) : SceneInfo::home());
}

// The popups.

void SceneCar::pauseGame() {
  if (game_->isManualPaused()) return;
  game_->manualPause();
  const Pause::Calls calls{.cancelCall = [this] { game_->manualResume(); },
                           .backCall = [this] { leave(); },
                           .restartCall = [this] { restart(); },
                           .editCall = [this] { takeNextCar(); }};
  gameGroup_->add<RidePause>(*this, calls)->popup({.time = 600, .easing = engine::Easing::outElastic});
}

void SceneCar::openGift(engine::Point from) {
  game_->manualPause();
  gameGroup_->add<GiftPopup>(*this, [this] { game_->manualResume(); })->popup({.from = from, .scale = 0.01});
}

void SceneCar::openFail() {
  game_->manualPause();
  gameGroup_->add<FailPopup>(*this, [this] { takeNextCar(); }, [this] { restart(); })->popup();
}

void SceneCar::openFinish() {
  const auto home = [this] { leave(); };
  const auto again = [this] { restart(); };
  if (info.levelID >= firstRandomLevel) {
    gameGroup_->add<FinishPanel>(*this, home, again)->popup();
    return;
  }
  constexpr int stars = 3;  // whoever arrives has done well
  const FinishPopup::Calls calls{.backCall = home,
                                 .editCall = [this] { takeNextCar(); },
                                 .restartCall = again,
                                 .nextCall = [this] { takeNextRoad(); }};
  gameGroup_->add<FinishPopup>(*this, info.work, stars, calls)->popup();
}

}  // namespace app
