#pragma once
// A canvas that takes no touches. It shows strokes that the app draws itself, such as the sample of a brush.

#include "app/painting/render_texture_canvas.hpp"

namespace app {

class ShapeCanvas : public RenderTextureCanvas {
 public:
  ShapeCanvas(double width, double height, std::shared_ptr<BaseBrush>);

  /// Draws a stroke through points in content coordinates. One that is too short for two stamps gets one in its middle.
  void drawShape(std::span<const engine::Point>);
  using BaseCanvas::drawMeshElement;
};

}  // namespace app
