#pragma once
// Curves and lines of a level. They draw nothing: they are paths for sprites, or ground and walls for bodies.

#include "levels/nodes/node.hpp"

namespace levels {

/// The data of a curve's node.
struct QMBezier {
  /// Makes a hidden, empty group. While the physics world runs, it has its body at once.
  static std::shared_ptr<engine::Group> bezierWithDictionary(const QMDictionary&);

  /// The points of the path, in the layer's coordinates. There are none unless the document makes the node a path. A
  /// curve gives 25 points, without its end point; a line gives its corners.
  std::vector<engine::Point> qmPathPoints;
};

}  // namespace levels
