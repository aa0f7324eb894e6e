#pragma once
// The faint soft shadow around a piece of paper: two black copies of its form, one a little up and to the left, one
// down and to the right. They are blurred only while the paper is lifted: a blur takes five times as long to draw, and
// at rest nobody could see it.

#include <memory>
#include <string_view>

#include "engine/display/shapes.hpp"

namespace app {

class Shadow : public engine::Group {
 public:
  /// Makes the shadow of a picture that is shown at this size.
  Shadow(engine::TextureRef form, double width, double height);
  /// Makes a shadow of two equal shapes. If they have no texture, `expand` does nothing.
  Shadow(std::shared_ptr<engine::Shape> form, std::shared_ptr<engine::Shape> twin);
  /// Makes the shadow of a shape by drawing it into a texture with `pixelScale` pixels to a unit. The shape is removed.
  static std::shared_ptr<Shadow> createByObject(const std::shared_ptr<engine::Shape>&, double pixelScale = 1);

  /// Puts the copies two units of the screen away from the middle, however the shadow is scaled and turned now.
  void adjust();
  /// Shows the shadow of lifted paper. `value` is the width of the blur in content units, and `grey` the darkness from
  /// 0 to 1.
  void expand(double value, double grey);
  /// Shows the shadow of paper that lies flat, as at first.
  void rest();

  /// "outline" shows an outline in place of the shadow, 8 units wide on the screen. Any other name does what `rest`
  /// does.
  void changeEffect(std::string_view name);
  /// Draws another form, as sharp as the screen can show it at the shadow's present scale. The shape is removed.
  void rePaint(const std::shared_ptr<engine::Shape>& form);

  const std::shared_ptr<engine::Shape> topLeft, bottomRight;
};

}  // namespace app
