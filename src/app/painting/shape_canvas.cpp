#include "app/painting/shape_canvas.hpp"

#include "engine/run.hpp"

namespace app {

ShapeCanvas::ShapeCanvas(double width, double height, std::shared_ptr<BaseBrush> brush)
    : BaseCanvas(width, height), texture_(engine::run().textures->makeCanvas(width, height)) {
  setBrush(std::move(brush));
  setDrawable(false);
  add<engine::Image>(texture_);
}

void ShapeCanvas::drawShape(std::span<const engine::Point> line) {
  if (line.empty()) return;
  Stroke stroke;
  stroke.begin(line.front());
  for (const engine::Point point : line.subspan(1)) stroke.add(point);
  if (const auto places = stroke.take(brush()->getDistance()); places.size() > 1)
    drawMeshPoints(places);
  else
    drawMeshElement((line.front() + line.back()) * 0.5);
}

void ShapeCanvas::clear() { texture_->renderAnew(); }

}  // namespace app
