#pragma once
// The camera page: the live picture under the cover, with buttons to switch the camera, to take the photo and to close.
// It opens on the front camera. Its owner removes it after any exit.

#include "app/screens/editor/photo/photo_page.hpp"
#include "engine/device/camera_image.hpp"

namespace app {

class CameraFaceView : public PhotoPage {
 public:
  struct Exits {
    /// Receives the camera's picture as it stood on the screen, in no group.
    lib::Callback<const std::shared_ptr<engine::DisplayObject>&> onShot;
    lib::Callback<> onFailure, onClose;
  };
  CameraFaceView(lib::Context&, const std::string& coverType, Exits);

 private:
  void addButtons();
  void useCamera(engine::Camera::Side);
  void turnCamera();
  void shoot();

  const Exits exits_;
  /// A simulator without a camera shows a red rectangle in its place.
  const bool simulated_;
  const std::shared_ptr<engine::CameraImage> camera_;
  engine::Camera::Side side_ = engine::Camera::Side::front;
  engine::ScopedSubscription orientations_;
};

}  // namespace app
