#pragma once
// A window onto an endless road, over which a car rolls to the right.

#include <deque>

#include "app/games/car/car.hpp"

namespace app {

class RaceView : public engine::Container {
 public:
  /// The car joins the physics world that runs, but meets nothing else in it.
  RaceView(lib::Context&, const CarSource&, engine::Size);

 private:
  void addStrip();
  void follow();

  const std::shared_ptr<engine::Group> world_ = add<engine::Group>();
  std::deque<std::shared_ptr<engine::Image>> strips_;  // from left to right
  std::shared_ptr<Car> car_;
  engine::ScopedSubscription frames_;
};

}  // namespace app
