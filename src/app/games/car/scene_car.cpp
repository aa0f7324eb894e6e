#include "app/games/car/scene_car.hpp"

#include <algorithm>

#include "app/screens/loading.hpp"
#include "engine/core/calls.hpp"

namespace app {

void SceneCar::buildGame(int levelID) {
  const auto cars = sampleCars();
  const auto& car = cars.at(std::clamp<int>(info.car, 1, std::ssize(cars)) - 1);
  gameGroup_ = view().add<engine::Group>();
  game_ = std::make_unique<CarGame>(CarGameSetup{
      .container = *gameGroup_, .levelID = levelID, .car = car, .onFinish = [this] { restart(info.levelID); }});
  game_->create();
  Loading::destroy(guard([this] {
    game_->start();
    game_->startTracking();
  }));
}

void SceneCar::restart(int levelID) {
  Loading::start(guard([this, levelID] {
    clear();
    buildGame(levelID);
  }));
}

void SceneCar::clear() {
  end();
  if (game_) engine::protect([this] { game_->exit(); });
  if (gameGroup_) std::exchange(gameGroup_, nullptr)->remove();
  game_.reset();
}

}  // namespace app
