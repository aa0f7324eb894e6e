#include "app/character/custom_group.hpp"

#include <algorithm>

namespace app {

using engine::Point;

Point CustomGroup::getShapeBoundaryPoint(Edge edge) const {
  const engine::Bounds box = contentBounds();
  std::vector<Point> corners;
  for (const CutoffObjectFree* piece : pieces())
    for (const Point corner : piece->corners()) corners.push_back(piece->toContent(corner));
  if (corners.empty()) return box.centre();

  const auto depth = [&](Point p) {
    if (edge == Edge::xMin) return p.x - box.xMin;
    if (edge == Edge::xMax) return box.xMax - p.x;
    return edge == Edge::yMin ? p.y - box.yMin : box.yMax - p.y;
  };
  const double band = 0.1 * (edge == Edge::xMin || edge == Edge::xMax ? box.width() : box.height());
  const double nearest = depth(std::ranges::min(corners, {}, depth));
  engine::Bounds joint;
  for (const Point corner : corners)
    if (depth(corner) < band || depth(corner) == nearest) joint.add(corner);
  return joint.centre();
}

}  // namespace app
