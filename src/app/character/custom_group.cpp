#include "app/character/custom_group.hpp"

#include <algorithm>
#include <limits>

namespace app {

using engine::Point;

std::vector<Point> CustomGroup::corners() const {
  std::vector<Point> corners;
  for (const CutoffObjectFree* piece : pieces())
    for (const Point corner : piece->corners()) corners.push_back(piece->toContent(corner));
  return corners;
}

Point CustomGroup::getShapeBoundaryPoint(const std::function<bool(Point)>& check) const {
  engine::Bounds joint;
  for (const Point corner : corners())
    if (check(corner)) joint.add(corner);
  return joint.empty() ? contentBounds().centre() : joint.centre();
}

Point CustomGroup::getShapeBoundaryPoint(Edge edge) const {
  const engine::Bounds box = contentBounds();
  const auto depth = [&](Point p) {
    if (edge == Edge::xMin) return p.x - box.xMin;
    if (edge == Edge::xMax) return box.xMax - p.x;
    return edge == Edge::yMin ? p.y - box.yMin : box.yMax - p.y;
  };
  const double band = 0.1 * (edge == Edge::xMin || edge == Edge::xMax ? box.width() : box.height());
  double nearest = std::numeric_limits<double>::infinity();
  for (const Point corner : corners()) nearest = std::min(nearest, depth(corner));
  return getShapeBoundaryPoint([&](Point corner) { return depth(corner) <= std::max(band, nearest); });
}

}  // namespace app
