#pragma once
// The device's cameras: `run().device->camera`. To show their picture, use a `CameraImage`.
//
//   camera.start(Camera::Side::front);
//   if (const auto picture = camera.takeNewest()) ...  // every frame
//
// The first device with colour video counts as the front camera and the second as the back camera. A run without a
// window has none. The environment variable PAPER_FRIENDS_CAMERA replaces them by GStreamer sources, separated by ";".
// For example, "videotestsrc is-live=true; filesrc location=face.jpg".

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/worker.hpp"
#include "engine/graphics/picture.hpp"

namespace engine {

class Camera {
 public:
  enum class Side { front, back };

  explicit Camera(bool windowless) : windowless_(windowless) {}

  /// Returns how many cameras are connected now.
  int count() const { return static_cast<int>(sources().size()); }

  /// Opens a camera on a worker thread, and stops the one that was running. A single camera serves both sides.
  void start(Side);
  void stop();
  /// True from `start` to `stop`.
  bool started() const { return feed_ != nullptr; }
  /// True when the started camera could not be opened, or has broken off.
  bool failed() const;
  /// Returns the newest picture, not mirrored, or nothing when none has come since the last call.
  std::optional<Picture> takeNewest();

 private:
  struct Feed;
  /// Returns the GStreamer source of each camera, the front camera first.
  std::vector<std::string> sources() const;

  const bool windowless_;
  std::shared_ptr<Feed> feed_;
  Worker worker_;
};

}  // namespace engine
