#pragma once
// The screen of the car game. It builds a ride behind the curtain and starts it when the curtain is open.

#include "app/games/car/game.hpp"
#include "app/screens/my_scene.hpp"

namespace app {

class SceneCar : public SceneWith<CarParams> {
 public:
  /// Builds a ride anew, on a road of that number.
  void restart(int levelID);

 private:
  void onCreate() override { buildGame(info.levelID); }
  void onHide() override { clear(); }
  void onDestroy() override { clear(); }

  void buildGame(int levelID);
  /// Ends the ride, if there is one, and removes all that it shows.
  void clear();

  std::shared_ptr<engine::Group> gameGroup_;
  std::unique_ptr<CarGame> game_;
};

}  // namespace app
