/*
 * Renders display objects into pictures and passes these on as textures, as PNG files or to the
 * device's picture library. All routes share one helper that limits the resolution. Saving files
 * draws on the calling thread, encodes on the thread pool and writes in the order of the list.
 */
#include "engine/graphics/capture.hpp"

#include <algorithm>
#include <deque>

#include "engine/core/thread_pool.hpp"
#include "engine/device/device.hpp"
#include "engine/graphics/picture.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"

namespace engine {
namespace capturing {

constexpr double largest = 4096;  // pixels

Picture picture(DisplayObject& object, const Bounds& box, double pixelsPerUnit = run().screen.ratio) {
  // Lowers the density when the longer side would pass the limit: a box 8192 units wide at 2
  // pixels per unit gets 4096 / 8192 = 0.5. The 1.0 keeps an empty box from dividing by zero.
  const double ratio = std::min(pixelsPerUnit, largest / std::max({box.width(), box.height(), 1.0}));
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
  for (size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;  // the window is black beneath
  return std::make_shared<Image>(run().textures->make(picture), Size{box.width(), box.height()});
}

Result savePicture(DisplayObject& object, const std::string& name, double pixelsPerUnit, Directory directory) {
  return savePictures({{{object.ref(), name, pixelsPerUnit}}}, directory);
}

Result savePictures(std::span<const PictureFile> files, Directory directory) {
  constexpr size_t mostAtOnce = 8;  // bounds the memory
  std::deque<std::future<std::string>> encoding;
  auto next = files.begin();
  for (const PictureFile& file : files) {
    // Tops up the queue before each wait. With ten files, the first round starts eight, and each
    // write then makes room for one more.
    for (; next != files.end() && encoding.size() < mostAtOnce; ++next) {
      Picture picture = capturing::picture(*next->object, next->object->contentBounds(), next->pixelsPerUnit);
      encoding.push_back(run().threads->start([taken = std::move(picture)] { return encodePng(taken); }));
    }
    // The queue is in list order and `next` is never behind `file`, so the front is this file's
    // encoding.
    const std::string bytes = run().threads->await(encoding.front());
    encoding.pop_front();
    if (bytes.empty()) return {"Not enough memory for a picture"};
    if (Result written = run().files->write(file.name, bytes, directory); !written) return written;
  }
  return {};
}

Result saveToLibrary(DisplayObject& object) {
  return run().device->savePicture(capturing::picture(object, object.contentBounds()));
}

}  // namespace engine
