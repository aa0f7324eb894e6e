#include <algorithm>
#include <cmath>

#include "engine/display/object.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"

namespace engine {

std::shared_ptr<CanvasTexture> Textures::makeCanvas(double width, double height, double pixelScale) {
  const auto pixels = [&](double units) {
    return static_cast<int>(std::clamp<double>(std::ceil(units * pixelScale), 1, run().renderer->largestTexture()));
  };
  std::shared_ptr<CanvasTexture> canvas(new CanvasTexture);
  canvas->width_ = std::max(1.0, width), canvas->height_ = std::max(1.0, height);
  canvas->pixelScale_ = pixelScale;
  canvas->canvas_ = true;
  canvas->list_ = std::make_shared<Stage>();
  enrol(*canvas, pixels(canvas->width_), pixels(canvas->height_));
  run().renderer->clear(*canvas);
  return canvas;
}

void CanvasTexture::render() {
  std::vector<DisplayObject*> fresh;
  for (auto& child : list_->children())
    if (!std::exchange(child->drawn_, true)) fresh.push_back(child.get());
  if (!fresh.empty()) run().renderer->drawInto(*this, fresh, false);
}

void CanvasTexture::renderAnew() {
  for (auto& child : list_->children()) child->drawn_ = true;
  DisplayObject* const all[] = {list_.get()};
  run().renderer->drawInto(*this, all, true);
}

void CanvasTexture::draw(const std::shared_ptr<DisplayObject>& object) {
  list_->insert(object);
  render();
  object->remove();
}

std::shared_ptr<CanvasTexture> CanvasTexture::copy() const {
  auto copy = run().textures->makeCanvas(width_, height_, pixelScale_);
  run().renderer->copy(*this, *copy);
  return copy;
}

}  // namespace engine
