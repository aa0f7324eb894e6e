#pragma once
// How a stamp looks. Canvases share a brush and read it at every stamp, so that a change counts from the next one on.
//
//   brush.loadPreset(brushPreset("brush13"));
//   brush.color = {1, 0.4, 0.6};
//   brush.setSizeScale(0.5);

#include "app/lib/graphics/brushes/presets.hpp"
#include "engine/display/shapes.hpp"

namespace app {

enum class BrushMode { draw, erase };

class BaseBrush {
 public:
  engine::Color color{0, 0, 0, 1};
  BrushMode mode = BrushMode::draw;

  /// Color and mode stay.
  void loadPreset(const BrushPreset&);

  /// Never below the preset's smallest size.
  void setSize(double);
  /// In sizes of the preset.
  void setSizeScale(double);
  double size() const { return size_; }
  /// From stamp to stamp, in units.
  double getDistance() const { return size_ * spacing_; }

  bool isEraserMode() const { return mode == BrushMode::erase; }
  bool randomDirection() const { return randomDirection_; }
  double totalAlpha() const { return totalAlpha_; }
  PreviewType previewType() const { return previewType_; }

  /// Gives the stamps of a mesh their look; each has the whole texture.
  void apply(engine::Shape& stamps) const;

 private:
  double size_ = 30, defaultSize_ = 30, minimalSize_ = 1, spacing_ = 0.01;
  double alphaValue_ = 1, totalAlpha_ = 1;
  bool randomDirection_ = false;
  PreviewType previewType_ = PreviewType::line;
  engine::TextureRef tip_;
};

}  // namespace app
