#pragma once
// Puts objects against the edges of the screen, or of the group that they are in.
//
//   alignTo(Magnet::topRight, *clock, {20, 20});
//
// An object is placed relative to its group if one is given, or if it has a parent that is neither the stage nor the
// current scene's view. That group counts as centred on its origin. Otherwise the whole window counts, also what lies
// behind a notch. Margins are in units, inwards from the edges.

#include <string>

#include "engine/display/object.hpp"

namespace lib {

/// `left`, `right`, `top` and `bottom` leave the other coordinate alone.
enum class Magnet {
  top,
  bottom,
  left,
  right,
  center,
  topLeft,
  topCenter,
  topRight,
  centerLeft,
  centerRight,
  bottomLeft,
  bottomCenter,
  bottomRight
};

void alignTo(Magnet, engine::DisplayObject&, engine::Point margin = {}, const engine::Group* parent = nullptr);

struct SnapMargins {
  double top = 0, right = 0, bottom = 0, left = 0;
};
/// Gives an object the size of that area, without the margins, and puts it there.
void snapToParent(engine::DisplayObject&, SnapMargins = {}, const engine::Group* parent = nullptr);

bool isRelativeToParent(const engine::DisplayObject&);

/// These return a share of the window's width and height in units.
double getPercentX(double percent);
double getPercentY(double percent);

}  // namespace lib
