#pragma once
// What shows of a cut line on the paper: a light gap with a dark edge, so that it is seen on every paper. It is stamped
// into one canvas that covers the screen. Points are on the screen, as long as the slit's parent is not moved.

#include <span>

#include "app/painting/base_brush.hpp"
#include "engine/graphics/texture.hpp"

namespace app {

class Slit : public engine::Group {
 public:
  Slit();

  void draw(std::span<const engine::Point>);
  /// Takes the stamps of `points` away, and mends those of `kept` that lay under them.
  void wipe(std::span<const engine::Point> points, std::span<const engine::Point> kept);
  void wipeAll();

 private:
  void stamp(std::span<const engine::Point>, double size, engine::Color, engine::Blend, engine::Point offset = {});

  BaseBrush brush_;
  std::shared_ptr<engine::CanvasTexture> texture_;
  std::shared_ptr<engine::Image> view_;
};

}  // namespace app
