/*
 * Copies the given brush into the canvas's own, so display changes leave the original alone.
 */
#include "app/screens/editor/color/brush_preview.hpp"

#include <vector>

namespace app {

void BrushPreview::refresh(const BaseBrush& shown) {
  clear();
  *brush() = shown;
  brush()->mode = BrushMode::draw;
  // Asks `shown`, since the copy's mode has just become draw.
  if (shown.isEraserMode()) brush()->color = {1, 1, 1, shown.color.a};
  if (shown.previewType() == PreviewType::dot) return drawMeshElement(toContent({}));

  std::vector<engine::Point> line;
  for (const double x : {-50, -35, -25, 0, 25, 35, 50}) line.push_back(toContent({x, 0}));
  drawShape(line);
}

}  // namespace app
