#include "app/painting/masked_canvas.hpp"

#include <utility>

#include "engine/run.hpp"

namespace app {

MaskedCanvas::MaskedCanvas(double width, double height, Poly shape, MakeView makeView)
    : BaseCanvas(width, height), shape_(std::move(shape)), makeView_(std::move(makeView)) {}

void MaskedCanvas::setPaint(const engine::TextureRef& picture) {
  if (!picture) return;
  dirty_ = true;
  if (saved_ || texture_) {
    makeCanvases();
    texture_->draw(std::make_shared<engine::Image>(picture, size()));
  } else {
    saved_ = picture;
    showKeptPaint(saved_);
  }
}

void MaskedCanvas::paintDirectly(const std::shared_ptr<engine::DisplayObject>& object) {
  makeCanvases();
  object->setMatrix(toContentMatrix().inverse() * object->toContentMatrix());
  texture_->draw(object);
  dirty_ = true;
}

std::shared_ptr<engine::Image> MaskedCanvas::clonePaint() const {
  const engine::TextureRef kept = texture_ ? texture_ : saved_;
  return dirty_ ? std::make_shared<engine::Image>(kept, size()) : nullptr;
}

void MaskedCanvas::showKeptPaint(const engine::TextureRef& texture) {
  if (view_) view_->remove();
  view_ = makeView_(texture);
  insert(view_);
}

void MaskedCanvas::makeCanvases() {
  if (texture_) return;
  auto& textures = *engine::run().textures;
  texture_ = textures.makeCanvas(size().width, size().height);
  standInTexture_ = textures.makeCanvas(size().width, size().height);
  if (saved_) texture_->draw(std::make_shared<engine::Image>(std::exchange(saved_, nullptr), size()));
  showKeptPaint(texture_);
  standInView_ = makeView_(standInTexture_);
  standInView_->setVisible(false);
  insert(standInView_);
}

void MaskedCanvas::onDrawBegan() {
  makeCanvases();
  standInTexture_->renderAnew();
  standInView_->setAlpha(brush()->totalAlpha());
  standInView_->setVisible(true);
}

void MaskedCanvas::paint(const std::shared_ptr<engine::Shape>& stamps) {
  dirty_ = true;
  if (brush()->isEraserMode()) return texture_->draw(stamps);  // the eraser acts on the kept paint itself
  standInTexture_->draw(stamps);
  standInHasStamps_ = true;
}

void MaskedCanvas::onDrawRelease() {
  standInView_->setVisible(false);
  if (!std::exchange(standInHasStamps_, false)) return;
  auto stroke = std::make_shared<engine::Image>(standInTexture_, size());
  stroke->setAlpha(standInView_->alpha());
  texture_->draw(stroke);
}

}  // namespace app
