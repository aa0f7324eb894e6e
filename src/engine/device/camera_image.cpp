#include "engine/device/camera_image.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"

namespace engine {

CameraImage::CameraImage(double width, double height) : Container(width, height) {}

void CameraImage::show(Camera::Side side) {
  side_ = side;
  if (picture_) std::exchange(picture_, nullptr)->remove();
  run().device->camera->start(side);
  frames_ = run().events.listen<FrameEvent>([this](FrameEvent&) { update(); });
  systemEvents_ = run().events.listen<SystemEvent>([this](SystemEvent event) {
    if (event == SystemEvent::suspend) run().device->camera->stop();
    if (event == SystemEvent::resume) run().device->camera->start(side_);
  });
}

void CameraImage::freeze() {
  if (frames_.active()) run().device->camera->stop();
  frames_.cancel();
  systemEvents_.cancel();
}

void CameraImage::update() {
  Camera& camera = *run().device->camera;
  if (camera.failed()) {
    freeze();
    dispatch(CameraFailed{});
  } else if (const auto picture = camera.takeNewest()) {
    setPicture(*picture);
  }
}

void CameraImage::setPicture(const Picture& picture) {
  if (!picture_ || !picture_->texture()->setPixels(picture)) {
    if (picture_) picture_->remove();
    picture_ = add<Image>(run().textures->make(picture));
  }
  const double scale = std::max(width() / picture.width, height() / picture.height);
  picture_->setScale(side_ == Camera::Side::front ? -scale : scale, scale);
}

}  // namespace engine
