#pragma once
// A camera that fingers drag over its world. Its focus is an invisible rectangle, which moves against the finger.
//
//   lib::DraggableCamera camera(*view, *meadow, {768, 1024}, {.left = 0, .right = 5000});
//   camera.addLayer("meadow", layer);    // the group in which the meadow lies
//   camera.track(context);

#include "lib/graphics/camera.hpp"
#include "lib/touch/mtouch_dragger.hpp"

namespace lib {

/// How far the focus may go, in the coordinates of the world's parent.
struct CameraScope {
  std::optional<double> left = {}, right = {}, up = {}, down = {};
};

class DraggableCamera : public Camera {
 public:
  /// Fingers take hold of an area as large as `world`. `start` is the place in the world's parent that is looked at.
  DraggableCamera(engine::Group& view, engine::Group& world, engine::Point start, CameraScope = {});
  ~DraggableCamera() override { focus_->remove(); }

 protected:
  /// It follows in all directions.
  engine::Point calculateOffset() const override { return position() - focus_->toContent({}); }

 private:
  std::shared_ptr<engine::DisplayObject> focus_;
  MDrag dragger_;
};

}  // namespace lib
