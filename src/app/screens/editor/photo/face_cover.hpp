#pragma once
// A dark cover over the whole screen, with a hole in the shape of the head at the screen's centre.

#include <string>

#include "engine/display/shapes.hpp"

namespace app {

class FaceCover : public engine::Group {
 public:
  /// The hole is this much larger than the head's image.
  static constexpr double scaleRatio = 1.4;

  /// Throws when the image is not among the assets.
  explicit FaceCover(const std::string& coverImagePath);
  const char* kind() const override { return "cover"; }

  /// Returns the part of `photo` that lies in the box around the hole, on white, as an image of the size of the head's.
  /// The photo's parent must have the screen's coordinates. The photo is removed.
  std::shared_ptr<engine::Image> takePicture(const std::shared_ptr<engine::DisplayObject>& photo) const;

 private:
  engine::Size headSize_;
};

}  // namespace app
