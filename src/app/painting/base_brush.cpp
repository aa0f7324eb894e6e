#include "app/painting/base_brush.hpp"

#include <algorithm>
#include <string>

#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/graphics/shader.hpp"

namespace app {

void BaseBrush::loadPreset(const BrushPreset& preset) {
  size_ = defaultSize_ = preset.size;
  minimalSize_ = preset.minimalSize;
  spacing_ = preset.spacing;
  hardness = 1;
  alphaValue_ = preset.alphaValue.value_or(alphaValue_);
  totalAlpha_ = preset.totalAlpha.value_or(totalAlpha_);
  randomDirection_ = preset.randomDirection.value_or(randomDirection_);
  trackDirection_ = preset.trackDirection.value_or(trackDirection_);
  previewType_ = preset.previewType;
  tip_ =
      preset.tip.empty() ? nullptr : engine::run().textures->load("assets/images/brushes/" + std::string(preset.tip));
}

void BaseBrush::setSize(double size) { size_ = std::max(minimalSize_, size); }

void BaseBrush::setSizeScale(double scale) { setSize(defaultSize_ * scale); }

void BaseBrush::apply(engine::Shape& stamps) const {
  stamps.setFill(tip_);
  if (!tip_)
    lib::shader::apply(stamps, lib::shader::filters::circle, {{"softness", hardness < 1 ? 1 - hardness : 3 / size_}});
  stamps.setColor(color);
  stamps.setAlpha(alphaValue_);
  stamps.setBlend(blend());
}

std::shared_ptr<engine::Shape> BaseBrush::createDisplayObject(engine::Group& parent, engine::Point at) const {
  const double radius = getSize() / 2;
  const auto disc = lib::shader::newCircle(parent, at.x, at.y, radius, 1.5 / radius);
  if (!isEraserMode()) disc->setColor(color);
  disc->setBlend(blend());
  return disc;
}

}  // namespace app
