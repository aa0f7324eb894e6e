#pragma once
// What the platform tells about itself and does for the app.

#include <memory>
#include <string>

#include "engine/files/files.hpp"

namespace engine {

class Camera;
class PhotoPicker;
struct Picture;
struct RunOptions;

/// Sent to the run's events when the device is turned into one of the two upright positions.
enum class Orientation { portrait, upsideDown };

/// Returns the folder for pictures that "user-dirs.dirs" in the given folder names, or else "Pictures" in the home.
std::string userPictureFolder(const std::string& home, const std::string& configFolder);

class Device {
 public:
  Device(const RunOptions&, const Files&);
  ~Device();

  std::string platform = "linux";  // the app behaves otherwise on "android"
  std::string model;
  std::string id;          // the same at every start, and of no use to other apps
  std::string appVersion;  // may be empty
  bool simulator;          // a developer's device: test aids are on

  // These two load and open nothing until they are used.
  const std::unique_ptr<Camera> camera;
  const std::unique_ptr<PhotoPicker> photoPicker;

  /// In the browser; only http and https. Without a window nothing opens.
  bool openUrl(const std::string& url);
  /// The last address that was to be opened.
  const std::string& openedUrl() const { return openedUrl_; }
  /// Adds a PNG file to the user's picture library. It appears whole or not at all.
  [[nodiscard]] Result savePicture(const Picture&);

 private:
  std::string pictures_, openedUrl_;
  bool windowless_;
};

}  // namespace engine
