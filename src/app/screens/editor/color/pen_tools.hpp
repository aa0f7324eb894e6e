#pragma once
// What the child has chosen to paint with: a pen, the form of its tip, and a size. The pickers of pens show it and
// change it, and `apply` sets it on the brush.

#include <memory>
#include <string>
#include <string_view>

#include "app/character/draw_config.hpp"
#include "app/painting/base_brush.hpp"

namespace app {

struct PenColor {
  engine::Color color;
  std::string hex;  // such as "#efffff"
};

struct PenTools {
  std::shared_ptr<BaseBrush> brush;
  size_t pen = 1;                                                   // index into `DrawConfig::colors()`
  std::string_view brushName = DrawConfig::brushes.front().preset;  // of all pens but the eraser
  double size = 0.5;                                                // from 0 to 1

  void apply() const;
  /// Sets the size alone.
  void applySize() const;
  PenColor getCurrentColor() const;
  /// Gives the mark around the current pen its colour.
  void tint(engine::Shape& mark) const;
};

/// Adds the picture of a pen, in its colour.
std::shared_ptr<engine::Image> addPenImage(engine::Group&, size_t pen);
/// Adds the mark of a current pen, which lies behind the pen's picture.
std::shared_ptr<engine::Image> addPenMark(engine::Group&);

}  // namespace app
