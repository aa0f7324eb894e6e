/*
 * Finds where a cut limb joins the body by measuring how deep each corner of its pieces lies from
 * one edge of the content box.
 */
#include "app/lib/spine_helper/custom_group.hpp"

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
    return edge == Edge::xMin ? p.x - box.xMin : edge == Edge::xMax ? box.xMax - p.x : p.y - box.yMin;
  };
  const double band = 0.1 * (edge == Edge::yMin ? box.height() : box.width());
  const double nearest = depth(std::ranges::min(corners, {}, depth));
  engine::Bounds joint;
  // In a box 200 wide, corners less than 20 from the side count. The second test keeps the joint
  // from being empty when none is that near.
  for (const Point corner : corners)
    if (depth(corner) < band || depth(corner) == nearest) joint.add(corner);
  return joint.centre();
}

}  // namespace app
