#pragma once
// A body, a hand, a leg or a part of the face that the child cut out of paper.
//
//   auto hand = stage.add<CustomGroup>(PartType::hand);
//   hand->addCutoff(piece);

#include "app/lib/spine_helper/cut_part.hpp"

namespace app {

class CustomGroup : public CutPart {
 public:
  explicit CustomGroup(PartType partType)
      : CutPart(PartKind::customGroup, partType, traits(partType).name + "/custom") {}

  enum class Edge { xMin, xMax, yMin, yMax };
  /// Where a limb is joined to the body, on the screen: the middle of the corners that lie within a tenth of its size
  /// from that edge, or else the nearest corner.
  engine::Point getShapeBoundaryPoint(Edge) const;
};

}  // namespace app
