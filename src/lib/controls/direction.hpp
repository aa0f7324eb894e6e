#pragma once
// The axis along which a view moves.

#include "engine/display/object.hpp"
#include "engine/time/tweens.hpp"

namespace lib {

enum class Direction { horizontal, vertical };

/// Picks the coordinate along a direction, so that a view needs only one piece of code for both.
struct Axis {
  Direction direction;

  bool horizontal() const { return direction == Direction::horizontal; }
  double of(engine::Point point) const { return horizontal() ? point.x : point.y; }
  double length(const engine::Bounds& box) const { return horizontal() ? box.width() : box.height(); }
  double start(const engine::Bounds& box) const { return of({box.xMin, box.yMin}); }
  double end(const engine::Bounds& box) const { return of({box.xMax, box.yMax}); }
  engine::Point along(double way) const { return horizontal() ? engine::Point{way, 0} : engine::Point{0, way}; }

  void place(engine::DisplayObject& object, double at) const {
    object.set(horizontal() ? engine::Property::x : engine::Property::y, at);
  }
  /// Returns the tween with an end position on this axis.
  engine::TweenOptions tweenTo(double at, engine::TweenOptions tween) const {
    if (horizontal())
      tween.x = at;
    else
      tween.y = at;
    return tween;
  }
};

}  // namespace lib
