#include "engine/device/device.hpp"

#include <SDL.h>
#include <sys/utsname.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/device/camera.hpp"
#include "engine/device/photo_picker.hpp"
#include "engine/files/archive.hpp"
#include "engine/graphics/picture.hpp"
#include "engine/run.hpp"

namespace engine {

namespace device {

/// The machine's own identifier must not leave it.
std::string identifier() {
  std::string machine;
  std::getline(std::ifstream("/etc/machine-id"), machine);
  return machine.empty() ? "" : md5("paper-friends" + machine);
}

/// Of a run with a directory of its own the library lies there too.
std::string pictureLibrary(const RunOptions& options, const Files& files) {
  const char* home = std::getenv("HOME");
  return options.windowless || !options.documents.empty() || !home ? files.path(".pictures")
                                                                   : std::string(home) + "/Pictures";
}

}  // namespace device

Device::Device(const RunOptions& options, const Files& files)
    : id(device::identifier()),
      simulator(options.simulator),
      camera(std::make_unique<Camera>(options.windowless)),
      photoPicker(std::make_unique<PhotoPicker>(options.windowless)),
      pictures_(device::pictureLibrary(options, files)),
      windowless_(options.windowless) {
  utsname system{};
  if (uname(&system) == 0) model = system.machine;
}

Device::~Device() = default;

bool Device::openUrl(const std::string& url) {
  if (!url.starts_with("http://") && !url.starts_with("https://")) return false;
  openedUrl_ = url;
  return windowless_ || SDL_OpenURL(url.c_str()) == 0;
}

Result Device::savePicture(const Picture& picture) {
  std::error_code error;
  std::filesystem::create_directories(pictures_, error);
  for (int number = 1;; ++number) {
    const std::string path = pictures_ + "/Paper Friends " + std::to_string(number) + ".png";
    if (std::filesystem::exists(path, error)) continue;
    return {writePng(path, picture) ? "" : "Cannot write " + path};
  }
}

}  // namespace engine
