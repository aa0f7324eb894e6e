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
  alphaValue_ = preset.alphaValue;
  totalAlpha_ = preset.totalAlpha.value_or(totalAlpha_);
  randomDirection_ = preset.randomDirection;
  previewType_ = preset.previewType;
  tip_ =
      preset.tip.empty() ? nullptr : engine::run().textures->load("assets/images/brushes/" + std::string(preset.tip));
}

void BaseBrush::setSize(double size) { size_ = std::max(minimalSize_, size); }

void BaseBrush::setSizeScale(double scale) { setSize(defaultSize_ * scale); }

void BaseBrush::apply(engine::Shape& stamps) const {
  stamps.setFill(tip_);
  if (!tip_) {
    stamps.setEffect(lib::shader::circle);
    stamps.setEffectParameter("softness", 3 / size_);  // a rim three units wide
  }
  stamps.setColor(color);
  stamps.setAlpha(alphaValue_);
  stamps.setBlend(isEraserMode() ? engine::Blend::erase : engine::Blend::normal);
}

}  // namespace app
