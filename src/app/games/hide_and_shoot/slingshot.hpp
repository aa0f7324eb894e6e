#pragma once
// Another way to throw than the tap of `Shooter`: a slingshot at the bottom of the screen. The child pulls its knob, an
// aim mark shows where the tomato will land, and letting go throws it there. Many can be in the air at once.
//
//   slingshot->listen<Shooter::ShootEnd>([this](auto& landing) { check(landing.point); });

#include <memory>

#include "app/games/hide_and_shoot/shooter.hpp"
#include "lib/touch/touch_manager.hpp"

namespace app::hide_and_shoot {

/// All points are in content coordinates, so the slingshot and `shootGroup` must lie unmoved over the screen.
class Slingshot : public engine::Group {
 public:
  Slingshot(lib::Context&, engine::Group& shootGroup);
  const char* kind() const override { return "slingshot"; }

  /// Throws a tomato in a straight line, which takes 300 ms.
  void shoot(engine::Point from, engine::Point to);

 private:
  /// One of the two rubber bands. Its ends are given by their distances from the picture's edge.
  struct Band {
    std::shared_ptr<engine::Image> image;
    double side;       // -1 is left and 1 is right
    double forkDepth;  // of its end on the fork, below the top of the slingshot
  };

  bool touch(const engine::TouchEvent&);
  /// Moves knob and ball, and the aim mark to the other side of the fork.
  void pull(engine::Point step);
  /// Puts all back to rest.
  void release();
  /// Stretches a band from the fork to the knob.
  void reset(const Band&);

  lib::Context& ctx_;
  Tomatoes tomatoes_;
  lib::Grip grip_;
  const std::shared_ptr<engine::Image> aim_, slingshot_;
  const Band right_, left_;
  const std::shared_ptr<engine::Image> ball_, knob_;
  engine::Point knobRest_, ballRest_;
  bool lock_ = false;  // the aim is out of range, so letting go throws nothing
};

}  // namespace app::hide_and_shoot
