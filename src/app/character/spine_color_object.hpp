#pragma once
// A drawn mouth, nose, hair, eyebrow, beard, horn or pair of glasses.

#include "app/character/spine_anime_combine.hpp"

namespace app {

class SpineColorObject : public SpineAnimeCombine {
 public:
  /// Only a mouth moves from the start; the others once their skeleton's update is started.
  explicit SpineColorObject(const std::string& spineName, PartOptions = {}, SurfaceRecords saved = {});

  /// The layers of a mouth would shine through each other, so its thumbnail stands in for them.
  void setDragAlpha(double alpha) override;
};

}  // namespace app
