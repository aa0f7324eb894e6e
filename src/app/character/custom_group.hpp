#pragma once
// A body, a hand, a leg or a part of the face that the child cut out of paper.
//
//   auto hand = stage.add<CustomGroup>(PartType::hand);
//   hand->addCutoff(piece);

#include <functional>

#include "app/character/cut_part.hpp"

namespace app {

class CustomGroup : public CutPart {
 public:
  explicit CustomGroup(PartType partType)
      : CutPart(PartKind::customGroup, partType, traits(partType).name + "/custom") {}

  enum class Edge { xMin, xMax, yMin, yMax };
  /// Returns the point, in content coordinates, at which a limb is joined to the body: the middle of the corners that
  /// lie within a tenth of its size from that edge of its paper's box.
  engine::Point getShapeBoundaryPoint(Edge) const;
  /// Returns the middle of those corners that pass a test, or else of the whole part, all in content coordinates.
  engine::Point getShapeBoundaryPoint(const std::function<bool(engine::Point)>& check) const;
};

}  // namespace app
