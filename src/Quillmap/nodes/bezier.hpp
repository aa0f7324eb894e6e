#pragma once
// Curves and lines of a level. They draw nothing: they are paths for sprites, or ground and walls for bodies.

#include "Quillmap/nodes/node.hpp"

namespace quillmap {

/// The data of a curve's node.
struct QMBezier {
  /// Makes a hidden, empty group. While the physics world runs, it has its body at once.
  static std::shared_ptr<engine::Group> bezierWithDictionary(const QMDictionary&);

  /// In the layer's coordinates, and empty unless the document makes the node a path. A curve gives 25 points, of which
  /// its end point is not one; a line gives its corners.
  std::vector<engine::Point> qmPathPoints;
};

}  // namespace quillmap
