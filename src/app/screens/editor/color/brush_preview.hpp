#pragma once
// A small canvas with a sample of a brush: a short stroke, or one stamp.

#include "app/painting/shape_canvas.hpp"

namespace app {

class BrushPreview : public ShapeCanvas {
 public:
  BrushPreview(double width, double height) : ShapeCanvas(width, height, std::make_shared<BaseBrush>()) {}

  /// Draws the sample anew. The eraser shows in white.
  void refresh(const BaseBrush& shown);
};

}  // namespace app
