#pragma once
// The child's throw. A touch anywhere throws a tomato from below the screen to that point, one at a time. The touch
// passes on to whatever lies below.
//
//   shooter->listen<Shooter::ShootEnd>([this](auto& landing) { check(landing.point); });
//   shooter->update(delta);    // in every frame of play

#include <optional>

#include "app/games/hide_and_shoot/shoot_animation.hpp"
#include "app/games/hide_and_shoot/tomato.hpp"

namespace app::hide_and_shoot {

/// All points are in content coordinates, so `shootGroup` must lie unmoved over the screen.
class Shooter : public engine::Group {
 public:
  /// Dispatched when a tomato lands.
  struct ShootEnd {
    engine::Point point;
  };

  Shooter(lib::Context&, engine::Group& shootGroup);

  /// Throws a tomato, unless one is in the air.
  void shoot(engine::Point from, engine::Point to);
  /// Moves the tomato on by `delta` ms.
  void update(double delta);

 private:
  lib::Context& ctx_;
  Tomatoes tomatoes_;
  std::shared_ptr<engine::Image> tomato_;
  std::optional<ShootAnimation> flight_;
};

}  // namespace app::hide_and_shoot
