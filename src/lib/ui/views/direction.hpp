/*
 * Lets a view do its arithmetic with single numbers: Axis picks x or y out of points and boxes,
 * and turns a result back into a shift, a position or a tween target.
 */
#pragma once
// The axis along which a view moves.

#include "engine/display/object.hpp"
#include "engine/time/tweens.hpp"

namespace lib {

enum class Direction { horizontal, vertical };

/// Lets a view do its sums once for both directions.
struct Axis {
  Direction direction;

  bool horizontal() const { return direction == Direction::horizontal; }
  double of(engine::Point point) const { return horizontal() ? point.x : point.y; }
  double length(const engine::Bounds& box) const { return horizontal() ? box.width() : box.height(); }
  double start(const engine::Bounds& box) const { return of({box.xMin, box.yMin}); }
  double end(const engine::Bounds& box) const { return of({box.xMax, box.yMax}); }
  // Along a vertical axis 30 becomes {0, 30}, so adding it to a point leaves the other coordinate
  // alone.
  engine::Point along(double way) const { return horizontal() ? engine::Point{way, 0} : engine::Point{0, way}; }

  void place(engine::DisplayObject& object, double at) const { horizontal() ? object.setX(at) : object.setY(at); }
  engine::TweenOptions tweenTo(double at, engine::TweenOptions tween) const {
    (horizontal() ? tween.x : tween.y) = at;
    return tween;
  }
};

}  // namespace lib
