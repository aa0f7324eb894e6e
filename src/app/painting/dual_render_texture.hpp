#pragma once
// A paper and the paint on it, in one picture: so the paint can be blended with the paper alone, and not with what lies
// behind it.
//
//   auto sheet = group.add<DualRenderTexture>(500, 500, paper);
//   sheet->setBlendMode(engine::Blend::multiply);
//   sheet->setBrush(brush);

#include "app/painting/masked_canvas.hpp"

namespace app {

class DualRenderTexture : public MaskedCanvas {
 public:
  /// `paper` is placed around the canvas's origin, such as a rectangle with a material.
  DualRenderTexture(double width, double height, const std::shared_ptr<engine::Shape>& paper,
                    std::optional<Poly> shape = {});

  /// Puts another paper under the paint.
  void setTemplate(const std::shared_ptr<engine::Shape>& paper);
  /// Sets how the paint meets the paper.
  void setBlendMode(engine::Blend);

 protected:
  engine::Group& layers() override { return picture_->list(); }
  void invalidate() override { picture_->renderAnew(); }

 private:
  std::shared_ptr<engine::CanvasTexture> picture_;
  engine::Blend blend_;
};

}  // namespace app
