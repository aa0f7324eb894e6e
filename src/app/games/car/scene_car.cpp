#include "app/games/car/scene_car.hpp"

#include <algorithm>

#include "app/games/car/car_popups.hpp"
#include "app/games/car/road.hpp"
#include "app/popups/pause.hpp"
#include "app/screens/loading.hpp"
#include "engine/core/calls.hpp"
#include "lib/app.hpp"

namespace app {

CarSource SceneCar::car() const {
  const auto cars = sampleCars();
  return cars.at(std::clamp<int>(info.car, 1, std::ssize(cars)) - 1);
}

void SceneCar::buildGame() {
  lib::app().config.game.current_level = info.levelID;
  gameGroup_ = view().add<engine::Group>();
  game_ = std::make_unique<CarGame>(CarGameSetup{.container = *gameGroup_->add<engine::Group>(),
                                                 .levelID = info.levelID,
                                                 .car = car(),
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
  info.car = info.car % int(sampleCars().size()) + 1;
  restart();
}

// The popups.

void SceneCar::pauseGame() {
  if (game_->isManualPaused()) return;
  game_->manualPause();
  const Pause::Calls calls{.cancelCall = [this] { game_->manualResume(); },
                           .backCall = [] { Loading::leaveFor(SceneInfo::home()); },
                           .restartCall = [this] { restart(); },
                           .editCall = [this] { takeNextCar(); }};
  gameGroup_->add<Pause>(*this, calls)->popup({.time = 600, .easing = engine::Easing::outElastic});
}

void SceneCar::openGift(engine::Point from) {
  game_->manualPause();
  gameGroup_->add<GiftPopup>(*this, [this] { game_->manualResume(); })->popup({.from = from, .scale = 0.01});
}

void SceneCar::openFail() {
  game_->manualPause();
  gameGroup_
      ->add<FailPopup>(
          *this, [this] { takeNextCar(); }, [this] { restart(); })
      ->popup();
}

void SceneCar::openFinish() {
  const auto home = [] { Loading::leaveFor(SceneInfo::home()); };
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
  gameGroup_->add<FinishPopup>(*this, car(), stars, calls)->popup();
}

}  // namespace app
