#include "app/painting/shape_canvas.hpp"

namespace app {

ShapeCanvas::ShapeCanvas(double width, double height, std::shared_ptr<BaseBrush> brush)
    : RenderTextureCanvas(width, height) {
  setBrush(std::move(brush));
  setDrawable(false);
}

void ShapeCanvas::drawShape(std::span<const engine::Point> line) {
  if (line.empty()) return;
  const auto places = smoothLine(line, brush()->getDistance());
  if (places.size() > 1)
    drawMeshPoints(places);
  else
    drawMeshElement((line.front() + line.back()) * 0.5);
}

}  // namespace app
