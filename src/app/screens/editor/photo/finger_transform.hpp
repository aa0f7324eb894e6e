#pragma once
// Four handles on the sides of a box that is centred on the origin. A finger on one stretches the box to both sides,
// from half to one and a quarter times its first size.

#include <array>

#include "engine/display/object.hpp"
#include "lib/core/callback.hpp"

namespace app {

class FingerTransform : public engine::Group {
 public:
  /// Takes the first size of the box, and a callback that receives each new one.
  FingerTransform(engine::Size, lib::Callback<engine::Size> onStretch);

 private:
  struct Handle {
    const char* name;
    engine::Point side;  // from the middle of the box towards the handle
    std::shared_ptr<engine::DisplayObject> knob = {};
    double followed = 0;  // the finger's share of the scale, as far as the scale has followed it within its limits
  };
  void addHandle(Handle&);
  void updateAnchorPosition();

  const engine::Size firstSize_;
  const lib::Callback<engine::Size> onStretch_;
  engine::Point scale_{1, 1};
  std::array<Handle, 4> handles_{{{"U", {0, -1}}, {"D", {0, 1}}, {"L", {-1, 0}}, {"R", {1, 0}}}};
};

}  // namespace app
