/*
 * Fixes one control point at the start and then turns elapsed time into points on the curve.
 */
#include "app/games/hide_and_shoot/shoot_animation.hpp"

#include "lib/app.hpp"
#include "lib/math/bezier.hpp"

namespace app::hide_and_shoot {

ShootAnimation::ShootAnimation(double time, engine::Point from, engine::Point to) : time_(time), from_(from), to_(to) {
  const engine::Point way = to - from;
  const double length = std::hypot(way.x, way.y);
  // A throw to its own start has no direction, and dividing by its length of 0 must be avoided.
  const engine::Point normal = length > 0 ? engine::Point{-way.y, way.x} * (1 / length) : engine::Point{};
  // A height of 800 bends the curve by 200; from 1000 on it stays at 250.
  const double bend = std::min(0.25 * std::abs(way.y), 250.0);
  control_ = from + way * 0.6 + normal * (to.x > lib::app().screen.cx ? -bend : bend);
}

engine::Point ShootAnimation::advance(double delta) {
  timePast_ += delta;
  return isOver() ? to_ : lib::pointOnBend(from_, control_, to_, timePast_ / time_);
}

}  // namespace app::hide_and_shoot
