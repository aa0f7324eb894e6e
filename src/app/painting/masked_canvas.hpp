#pragma once
// The paint on a piece of paper. Strokes begin inside its outline and show nowhere else. A stroke in progress is drawn
// into a canvas texture of its own, the stand-in, and is merged into the kept paint when it ends. Both textures are
// made at the first stroke: until then the layer only shows the painting that a work was saved with.

#include <functional>
#include <optional>

#include "app/painting/base_canvas.hpp"
#include "app/painting/poly.hpp"
#include "engine/graphics/texture.hpp"

namespace app {

class MaskedCanvas : public BaseCanvas {
 public:
  /// Returns a shape that shows a texture of the layer's size in the form of the paper.
  using MakeView = std::function<std::shared_ptr<engine::Shape>(const engine::TextureRef&)>;
  /// Without a shape, strokes may begin anywhere. Without `MakeView`, the paint shows on plain images.
  MaskedCanvas(double width, double height, std::optional<Poly> shape = {}, MakeView = {});
  const char* kind() const override { return "paint"; }

  /// Sets where strokes may begin.
  void setShape(Poly shape) { shape_ = std::move(shape); }
  /// Lays a picture over the paint, stretched to the layer's size. Does nothing for null.
  void setPaint(const engine::TextureRef&);
  /// Draws an object into the paint where it stands on the screen, and removes it.
  void paintDirectly(const std::shared_ptr<engine::DisplayObject>&);

  /// Takes all paint away, with that of a stroke under way.
  void clear();

  /// Returns an image of the kept paint that is in no group, or null if there is no paint.
  std::shared_ptr<engine::Image> clonePaint() const;

  /// Returns the shape that shows the kept paint, or null before there is any.
  const std::shared_ptr<engine::Shape>& view() const { return view_; }

 protected:
  void paint(const std::shared_ptr<engine::Shape>& stamps) override;
  bool isInside(engine::Point content) const override { return !shape_ || shape_->contains(content); }
  void onDrawBegan(engine::Point) override;
  void onDrawRelease(engine::Point) override;
  void onDrawDropped() override;
  /// Returns the group that holds the two shapes with the paint.
  virtual engine::Group& layers() { return *this; }
  /// Called after each change to what the layer shows.
  virtual void invalidate() {}

 private:
  void makeCanvases();
  void showKeptPaint(const engine::TextureRef&);

  std::optional<Poly> shape_;
  MakeView makeView_;
  engine::TextureRef saved_;  // the loaded painting, until the canvas textures are made
  std::shared_ptr<engine::CanvasTexture> texture_, standInTexture_;
  std::shared_ptr<engine::CanvasTexture> beforeErasing_;  // the kept paint before the eraser's present stroke
  std::shared_ptr<engine::Shape> view_, standInView_;
  bool standInHasStamps_ = false;
};

}  // namespace app
