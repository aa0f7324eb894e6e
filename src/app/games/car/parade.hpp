#pragma once
// A living background: sample cars roll over a rainbow from left to right, again and again, while clouds drift.

#include <optional>

#include "app/games/base_game.hpp"
#include "app/games/car/car.hpp"
#include "levels/level_scene.hpp"

namespace app {

class CarParade : public BaseGame {
 public:
  explicit CarParade(engine::Group& container) : BaseGame(container, "car") {}

 private:
  struct ParadeCar {
    std::shared_ptr<Car> car;
    engine::Point start;
  };

  void onCreate() override;
  void onStart() override;
  void onFrame(double delta) override;
  void onExit() override;

  void addClouds();
  void addGround();
  /// Puts a car at its start, left of the screen, and lets it roll at a speed of its own.
  static void sendOff(const ParadeCar&);

  std::optional<levels::LevelScene> world_;  // it has no nodes, only physics that pause with the game
  std::vector<std::shared_ptr<engine::Image>> clouds_;
  std::shared_ptr<engine::Group> road_;
  std::vector<ParadeCar> cars_;
};

}  // namespace app
