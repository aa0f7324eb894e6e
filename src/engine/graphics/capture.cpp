#include "engine/graphics/capture.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "engine/graphics/picture.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"

namespace engine {
namespace capturing {

constexpr double largest = 4096;  // pixels

Picture picture(DisplayObject& object, const Bounds& box) {
  const double ratio = std::min(run().screen.ratio, largest / std::max({box.width(), box.height(), 1.0}));
  return run().renderer->picture(object, box, ratio);
}

}  // namespace capturing

std::shared_ptr<Image> capture(DisplayObject& object) {
  const Bounds box = object.contentBounds();
  return std::make_shared<Image>(run().textures->make(capturing::picture(object, box)),
                                 Size{box.width(), box.height()});
}

std::shared_ptr<Image> captureScreen(const Bounds& box) {
  Picture picture = capturing::picture(*run().stage, box);
  for (size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;  // the window's ground is black
  return std::make_shared<Image>(run().textures->make(picture), Size{box.width(), box.height()});
}

Result savePicture(DisplayObject& object, const std::string& name, Directory directory) {
  const std::string file = encodePng(capturing::picture(object, object.contentBounds()));
  return file.empty() ? Result{"Not enough memory for a picture"} : run().files->write(name, file, directory);
}

Result saveToLibrary(DisplayObject& object) {
  return run().device->savePicture(capturing::picture(object, object.contentBounds()));
}

}  // namespace engine
