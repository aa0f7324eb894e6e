/*
 * Stores how shapes look and marks what a change has made stale, so that the draw list can catch
 * up later. Setters that alter only vertex contents call `repaint()`, while those that touch
 * textures, blending, effect or the presence of a fill or stroke call `rearrange()`. A new
 * rectangle size calls `resized()` as well, because the cached bounds of its ancestors may depend
 * on it.
 */
#include "engine/display/shapes.hpp"

#include "engine/core/calls.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"

namespace engine {

void Shape::setColor(Color color) {
  const auto part = [](float v) { return std::clamp(v, 0.0f, 1.0f); };
  color_ = {part(color.r), part(color.g), part(color.b), part(color.a)};
  repaint();
}

void Shape::setFilled(bool filled) {
  filled_ = filled;
  rearrange();
}

void Shape::setStroke(double width, Color color) {
  // Compares with the old width, so it must run before the assignment. Going from 2 to 5 only
  // repaints; going from 0 to 2 or back also rearranges.
  if ((strokeWidth_ > 0) != (width > 0)) rearrange();
  strokeWidth_ = width;
  strokeColor_ = color;
  repaint();
}

void Shape::setFill(TextureRef paint) { setFill(std::move(paint), nullptr); }

// Colour and blend mode stay as they are, so an earlier colour tints the new picture.
void Shape::setFill(TextureRef first, TextureRef second) {
  paints_[0] = std::move(first);
  paints_[1] = std::move(second);
  fillScale_ = {1, 1};
  fillOffset_ = {};
  effect_ = nullptr;
  rearrange();
}

void Shape::setFillScale(double sx, double sy) {
  fillScale_ = {sx, sy};
  repaint();
}

void Shape::setFillOffset(double x, double y) {
  fillOffset_ = {x, y};
  repaint();
}

void Shape::setBlend(Blend blend) {
  if (blend_ == blend) return;
  blend_ = blend;
  rearrange();
}

void Shape::setEffect(const std::string& name) {
  const EffectDefinition* effect = name.empty() ? nullptr : run().effects->find(name);
  if (effect_ != effect) rearrange();
  effect_ = effect;
  // Clears all slots first, so nothing of the previous effect remains in those that the new one
  // doesn't declare.
  effectParameters_ = {};
  if (effect)
    for (auto& parameter : effect->parameters) effectParameters_[parameter.index] = parameter.initial;
  repaint();
}

void Shape::setEffectParameter(const std::string& name, double value) {
  if (!effect_) return;
  for (auto& parameter : effect_->parameters)
    if (parameter.name == name) effectParameters_[parameter.index] = static_cast<float>(value);
  repaint();
}

double Shape::effectParameter(const std::string& name) const {
  if (effect_)
    for (auto& parameter : effect_->parameters)
      if (parameter.name == name) return effectParameters_[parameter.index];
  return 0;
}

void Shape::fillPatch(Patch& patch) const {
  // With the defaults the patch is already right, and the texture isn't touched.
  if (fillScale_ == Point{1, 1} && fillOffset_ == Point{}) return;
  // A shift to the right means sampling further left, hence the minus. With a texture 200 wide, an
  // offset of 50 and a scale of 0.5, u runs from -0.25 to 1.75: two copies, shifted by a quarter
  // of one.
  const double u = -fillOffset_.x / paints_[0]->width(), v = -fillOffset_.y / paints_[0]->height();
  patch.u0 = static_cast<float>(u);
  patch.v0 = static_cast<float>(v);
  patch.u1 = static_cast<float>(u + 1 / fillScale_.x);
  patch.v1 = static_cast<float>(v + 1 / fillScale_.y);
}

Patch Shape::patch(const Matrix&) { return {}; }

Rectangle::Rectangle(double x, double y, double width, double height) : Shape(Outline::box), size_{width, height} {
  setPosition(x, y);
}

void Rectangle::setSize(double width, double height) {
  if (size_ == Size{width, height}) return;
  size_ = {width, height};
  resized();
  repaint();
}

Circle::Circle(double x, double y, double radius) : Shape(Outline::circle), radius_(radius) { setPosition(x, y); }

Image::Image(TextureRef texture, std::optional<Size> size) : Rectangle(0, 0, 0, 0) {
  // Reads the size before the texture is moved away below. With neither texture nor size the image
  // is empty.
  if (!size) size = texture ? Size{texture->width(), texture->height()} : Size{};
  setSize(size->width, size->height);
  setFill(std::move(texture));
}

std::shared_ptr<Image> Group::addImage(const std::string& file, std::optional<Size> size) {
  auto texture = run().textures->load(file);
  return texture ? add<Image>(std::move(texture), size) : nullptr;
}

}  // namespace engine
