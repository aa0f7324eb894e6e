#pragma once
// How a stamp looks. Canvases share a brush and read it at every stamp, so that a change counts from the next one on.
//
//   brush.loadPreset(brushPreset("brush13"));
//   brush.color = {1, 0.4, 0.6};
//   brush.setSizeScale(0.5);

#include "app/painting/presets.hpp"
#include "engine/display/shapes.hpp"

namespace app {

enum class BrushMode { draw, erase };

class BaseBrush {
 public:
  engine::Color color{0, 0, 0, 1};
  BrushMode mode = BrushMode::draw;
  /// From 0 to 1. The soft rim of a disc takes up the rest of its width; at 1 it is three units wide.
  double hardness = 1;

  /// Takes over what the preset holds. The colour and the mode stay as they are.
  void loadPreset(const BrushPreset&);

  /// Sets the side of a stamp in units, but no less than the preset's `minimalSize`.
  void setSize(double);
  /// Sets the size as a multiple of the preset's own.
  void setSizeScale(double);
  double size() const { return size_; }
  /// Returns the width of a dot from `createDisplayObject`. That of the eraser is wider than a stamp.
  double getSize() const { return isEraserMode() ? 1.3 * size_ : size_; }
  /// Returns the distance from one stamp to the next, in units.
  double getDistance() const { return size_ * spacing_; }

  bool isEraserMode() const { return mode == BrushMode::erase; }
  engine::Blend blend() const { return isEraserMode() ? engine::Blend::erase : engine::Blend::normal; }
  /// Whether every stamp is turned at random, or along the stroke. The latter goes first.
  bool randomDirection() const { return randomDirection_; }
  bool trackDirection() const { return trackDirection_; }
  double totalAlpha() const { return totalAlpha_; }
  PreviewType previewType() const { return previewType_; }

  /// Sets the tip, colour, alpha and blending on a mesh of stamps.
  void apply(engine::Shape& stamps) const;
  /// Adds a single disc to a group.
  std::shared_ptr<engine::Shape> createDisplayObject(engine::Group&, engine::Point) const;

  /// The picture for lines without stamps: solid in its middle, and clear all around. So the engine adds no smooth edge
  /// of its own, which would show as a gap wherever a line goes on.
  static constexpr const char* defaultFill = "assets/images/brushes/color.png";

 private:
  double size_ = 30, defaultSize_ = 30, minimalSize_ = 1, spacing_ = 0.01;
  double alphaValue_ = 1, totalAlpha_ = 1;
  bool randomDirection_ = false, trackDirection_ = false;
  PreviewType previewType_ = PreviewType::line;
  engine::TextureRef tip_;
};

}  // namespace app
