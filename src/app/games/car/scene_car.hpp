#pragma once
// The screen of the car game. It builds a ride behind the curtain and starts it when the curtain is open, opens the
// popups, and takes the ways out: home, the same road again, the next one, and another car.

#include "app/games/car/game.hpp"
#include "app/screens/my_scene.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"

namespace app {

class SceneCar : public SceneWith<CarParams> {
 private:
  void onCreate() override;
  void onHide() override { clear(); }
  void onDestroy() override;

  void buildGame();
  /// Ends the ride, if there is one, and removes all that it shows.
  void clear();

  void restart();
  void takeNextRoad();
  void takeNextCar();
  /// Returns to where the child came from.
  void leave();

  void pauseGame();
  void openGift(engine::Point from);
  void openFail();
  void openFinish();

  const std::vector<std::string> popupPictures_ = lib::app().images->getImagesPathByPattern("assets/psd/car_");
  std::shared_ptr<engine::Group> gameGroup_;  // the ride, and the popups above it
  std::unique_ptr<CarGame> game_;
};

}  // namespace app
