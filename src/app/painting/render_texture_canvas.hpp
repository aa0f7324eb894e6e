#pragma once
// A canvas that shows what is painted on it.
//
//   auto sheet = group.add<RenderTextureCanvas>(600, 400);
//   sheet->setBrush(brush);

#include "app/painting/base_canvas.hpp"
#include "engine/graphics/texture.hpp"

namespace app {

class RenderTextureCanvas : public BaseCanvas {
 public:
  /// The paint shows on `view`, such as a mesh that is moved like a flag. Without one it shows on a flat image.
  RenderTextureCanvas(double width, double height, std::shared_ptr<engine::Shape> view = nullptr);

  /// Takes all paint away.
  void clear();
  const std::shared_ptr<engine::CanvasTexture>& texture() const { return texture_; }

 protected:
  void paint(const std::shared_ptr<engine::Shape>& stamps) override { texture_->draw(stamps); }

 private:
  std::shared_ptr<engine::CanvasTexture> texture_;
};

}  // namespace app
