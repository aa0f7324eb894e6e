#pragma once
// What shows of a cut line on the paper: a light gap with a dark edge, so that it is seen on every paper. It is stamped
// into one canvas that covers the sheet. Points are in the coordinates of the slit's parent.

#include <span>

#include "app/painting/base_brush.hpp"
#include "engine/graphics/texture.hpp"

namespace app {

class Slit : public engine::Group {
 public:
  /// The box is that of the sheet. The gap is as wide as the brush.
  Slit(const engine::Bounds& box, const BaseBrush&);

  void draw(std::span<const engine::Point>);
  /// Takes the stamps of `points` away, and mends those of `kept` that lay under them.
  void wipe(std::span<const engine::Point> points, std::span<const engine::Point> kept);
  void wipeAll();

 private:
  void stamp(std::span<const engine::Point>, double size, engine::Color, engine::Blend, engine::Point offset = {});

  BaseBrush brush_;
  const double gapWidth_;
  std::shared_ptr<engine::CanvasTexture> texture_;
  std::shared_ptr<engine::Image> view_;
};

}  // namespace app
