#include <utility>

#include "engine/display/object.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"

namespace engine {

CanvasTexture::CanvasTexture(std::shared_ptr<Pixels> pixels, Size size, double pixelScale)
    : Texture(std::move(pixels), size), list_(std::make_shared<Stage>()), pixelScale_(pixelScale) {}

void CanvasTexture::render() {
  std::vector<DisplayObject*> fresh;
  for (auto& child : list_->children())
    if (!std::exchange(child->drawn_, true)) fresh.push_back(child.get());
  if (!fresh.empty()) run().renderer->drawInto(*this, fresh);
}

void CanvasTexture::renderAnew() {
  for (auto& child : list_->children()) child->drawn_ = true;
  DisplayObject* const all[] = {list_.get()};
  run().renderer->clear(pixels());
  run().renderer->drawInto(*this, all);
}

void CanvasTexture::draw(const std::shared_ptr<DisplayObject>& object) {
  list_->insert(object);
  render();
  object->remove();
}

std::shared_ptr<CanvasTexture> CanvasTexture::copy() const {
  auto copy = run().textures->makeCanvas(width(), height(), pixelScale_);
  run().renderer->copy(pixels(), copy->pixels());
  return copy;
}

}  // namespace engine
