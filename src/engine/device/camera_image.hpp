#pragma once
// The live picture of a camera. It fills its box and is cropped to it, and the front camera's picture is mirrored. The
// camera runs from `show` until the image is removed, except while the app is suspended.
//
//   auto live = group.add<CameraImage>(1536, 2048);
//   live->listen<CameraFailed>([this](CameraFailed&) { backToMenu(); });
//   live->show(Camera::Side::front);

#include "engine/device/camera.hpp"
#include "engine/display/shapes.hpp"

namespace engine {

/// Sent to a `CameraImage` when its camera could not be opened or has broken off. The camera is stopped by then.
struct CameraFailed {};

class CameraImage : public Container {
 public:
  CameraImage(double width, double height);
  const char* kind() const override { return "camera"; }

  /// Starts a camera. The image is empty until that camera's first picture has come.
  void show(Camera::Side);
  bool hasPicture() const { return picture_ != nullptr; }
  /// Stops the camera and keeps its last picture.
  void freeze();

 protected:
  void onRemove() override { freeze(); }

 private:
  void update();
  void setPicture(const Picture&);

  Camera::Side side_ = Camera::Side::front;
  std::shared_ptr<Image> picture_;
  ScopedSubscription frames_, systemEvents_;
};

}  // namespace engine
