#pragma once
// The paint on a piece of paper. Strokes begin inside its outline and show nowhere else. One in progress lies on a
// canvas of its own and joins the kept paint as a whole. Nothing of this is made before the first stroke: until then
// the layer only shows the paint that a work was saved with.

#include <functional>

#include "app/lib/graphics/base_canvas.hpp"
#include "app/lib/graphics/polygon.hpp"
#include "engine/graphics/texture.hpp"

namespace app {

class MaskedCanvas : public BaseCanvas {
 public:
  /// Answers what shows a texture of the layer's size in the shape of the paper.
  using MakeView = std::function<std::shared_ptr<engine::Shape>(const engine::TextureRef&)>;
  MaskedCanvas(double width, double height, Poly shape, MakeView);
  const char* kind() const override { return "paint"; }

  /// Lays a picture of the layer's size over the paint.
  void setPaint(const engine::TextureRef&);
  /// Takes an object from the screen into the paint, right where it stands.
  void paintDirectly(const std::shared_ptr<engine::DisplayObject>&);

  bool isDirty() const { return dirty_; }
  /// The kept paint as an image that stands nowhere yet; nothing when there is none.
  std::shared_ptr<engine::Image> clonePaint() const;

  /// What `MakeView` made for the kept paint and for the stroke in progress, once there are any.
  const std::shared_ptr<engine::Shape>& view() const { return view_; }
  const std::shared_ptr<engine::Shape>& standInView() const { return standInView_; }

 protected:
  void paint(const std::shared_ptr<engine::Shape>& stamps) override;
  bool isInside(engine::Point content) const override { return shape_.contains(content); }
  void onDrawBegan() override;
  void onDrawRelease() override;

 private:
  void makeCanvases();
  void setView(std::shared_ptr<engine::Shape>& view, const engine::TextureRef&);

  Poly shape_;
  MakeView makeView_;
  engine::TextureRef saved_;
  std::shared_ptr<engine::CanvasTexture> texture_, standInTexture_;
  std::shared_ptr<engine::Shape> view_, standInView_;
  bool dirty_ = false, standsIn_ = false;
};

}  // namespace app
