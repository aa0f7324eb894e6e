#pragma once
// The faint soft shadow around a piece of paper: two black copies of its form, one a little up and to the left, one
// down and to the right. They are blurred only while the paper is lifted: a blur takes five times as long to draw, and
// at rest nobody could see it.

#include <memory>

#include "engine/display/shapes.hpp"

namespace app {

class Shadow : public engine::Group {
 public:
  /// Of a picture's form at that size. Equal parts share the picture.
  Shadow(engine::TextureRef form, double width, double height);
  /// Of two equal shapes. Without a picture in them it has no blur to expand.
  Shadow(std::shared_ptr<engine::Shape> form, std::shared_ptr<engine::Shape> twin);
  /// Of any object, which is drawn once and then gone. `pixelScale`: pixels for each unit.
  static std::shared_ptr<Shadow> createByObject(const std::shared_ptr<engine::Shape>&, double pixelScale = 1);

  /// Puts the copies two units of the screen away from the middle, however the shadow is scaled and turned now.
  void adjust();
  /// Shows the shadow of lifted paper. `value`: how far it is blurred, in units of the screen; `grey`: how dark it is.
  void expand(double value, double grey);
  /// Shows the shadow of paper that lies flat, as at first.
  void rest();

  const std::shared_ptr<engine::Shape> topLeft, bottomRight;
};

}  // namespace app
