#pragma once
// Facts about the device, and the services of its platform: `run().device`.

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

  std::string platform = "linux";  // some screens behave differently on "android"
  std::string model;               // the machine's architecture, such as "x86_64"
  std::string id;                  // the same at every start, and of no use to other apps
  std::string appVersion;          // may be empty
  bool simulator;                  // true on a developer's device, where the test aids are on

  // These two load and open nothing until they are used.
  const std::unique_ptr<Camera> camera;
  const std::unique_ptr<PhotoPicker> photoPicker;

  /// Opens an http or https address in the browser, and minimises a full screen that would hide it. Returns false for
  /// any other address, but not when no browser comes. A run without a window only records the address.
  bool openUrl(const std::string& url);
  /// Opens a file of the resource directory, such as a page, in the program that the user has chosen for its kind. In
  /// all else it does what `openUrl` does.
  bool openResource(const std::string& name);
  /// Returns the last address or path that these two accepted, or an empty text.
  const std::string& openedUrl() const { return openedUrl_; }
  /// Adds a PNG file to the user's picture library. It appears whole or not at all.
  [[nodiscard]] Result savePicture(const Picture&);

 private:
  bool open(const std::string& address);

  const Files& files_;
  std::string pictures_, openedUrl_;
  bool windowless_;
};

}  // namespace engine
