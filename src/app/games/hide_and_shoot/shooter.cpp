/*
 * Turns a touch into a flying tomato and reports where it lands. The flight_ member marks a throw
 * in progress: shoot fills it, update moves the tomato by it and empties it on landing.
 */
#include "app/games/hide_and_shoot/shooter.hpp"

#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/display_ext.hpp"

namespace app::hide_and_shoot {

Shooter::Shooter(lib::Context& ctx, engine::Group& shootGroup) : ctx_(ctx), tomatoes_(ctx, shootGroup) {
  lib::newTouchArea(*this, lib::app().screen.bounds())->listen<engine::TouchEvent>([this](engine::TouchEvent& touch) {
    if (touch.phase != engine::TouchPhase::began) return;
    const auto& screen = lib::app().screen;
    const int aside = lib::randomInt(400, 600);
    // The throw starts 100 below the screen on the side away from the touch, so the tomato crosses
    // the middle.
    shoot({touch.x > screen.cx ? screen.cx - aside : screen.cx + aside, screen.b + 100}, touch.point());
  });
}

void Shooter::shoot(engine::Point from, engine::Point to) {
  if (flight_) return;
  // A target 1000 above the lower edge takes 350 ms, and a near one at least 200.
  const double time = std::max((lib::app().screen.b - to.y) * 0.35, 200.0);
  flight_.emplace(time, from, to);
  tomato_ = tomatoes_.add(from, 1.35);
  tomato_->setRotation(lib::randomInt(360, 720));
  tomato_->toBack();
  // Shrinking is planned to end 20 ms before the landing, which removes the tomato.
  ctx_.transMgr.to(*tomato_,
                   {.time = time - 20, .easing = engine::Easing::inCubic, .xScale = 0.2, .yScale = 0.2, .rotation = 0});
}

void Shooter::update(double delta) {
  if (!flight_) return;
  const engine::Point position = flight_->advance(delta);
  tomato_->setPosition(position);
  if (!flight_->isOver()) return;
  // Emptied before the dispatch, so a listener may already throw again.
  flight_.reset();
  std::exchange(tomato_, nullptr)->remove();
  tomatoes_.splash(position, 0.1, 400);
  dispatch(ShootEnd{position});
}

}  // namespace app::hide_and_shoot
