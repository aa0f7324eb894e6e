#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>

#include "engine/display/object.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"

namespace engine {

std::shared_ptr<CanvasTexture> Textures::makeCanvas(double width, double height, double pixelScale) {
  int largest = 0;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
  const auto pixels = [&](double units) {
    return std::clamp(static_cast<int>(std::ceil(units * pixelScale)), 1, largest);
  };
  std::shared_ptr<CanvasTexture> canvas(new CanvasTexture);
  canvas->allocate(totals_, pixels(width), pixels(height), false);
  canvas->width_ = width, canvas->height_ = height;
  canvas->list_ = std::make_shared<Stage>();
  totals_->canvases += 1;
  canvas->renderAnew();
  return canvas;
}

CanvasTexture::~CanvasTexture() { totals_->canvases -= 1; }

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
  auto copy = run().textures->makeCanvas(width_, height_, pixelWidth_ / width_);
  run().renderer->copy(*this, *copy);
  return copy;
}

}  // namespace engine
