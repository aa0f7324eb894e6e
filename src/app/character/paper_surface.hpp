#pragma once
// One piece of paper of a character, drawn or cut out: what the editor paints on, covers with other paper and saves.
// From the bottom up it holds a shadow, the paper and the paint. Its origin is the middle of the paper.

#include <functional>
#include <optional>
#include <string>

#include "app/character/character_document.hpp"
#include "app/character/part_options.hpp"
#include "app/painting/masked_canvas.hpp"
#include "app/painting/shadow.hpp"

namespace app {

class PaperSurface : public engine::Group {
 public:
  PaperSurface();
  const char* kind() const override { return "surface"; }

  /// Returns "texture_default" or "large/<id>"; empty while a drawn part shows its own picture.
  const std::string& materialName() const { return materialName_; }
  void changeMaterial(const std::string& name);

  /// Tints the paper, whatever it is covered with, and returns the last tint; empty while there is none.
  void setColor(const std::string& hex);
  const std::string& color() const { return color_; }
  /// Sets the colour that an animation gives to the slot of this paper. It mixes with that of `setColor`.
  void setSlotColor(engine::Color);
  /// Calls `fillAction` when a finger comes down on the paper, and takes that touch. It ends with the subscription.
  engine::Subscription prepareToFill(std::function<void(PaperSurface&)> fillAction);

  /// The file name, without its ending, under which the painting will be saved. Every surface gets a new random one.
  const std::string paintName;
  SurfaceData toData() const { return {materialName_, paintName}; }
  /// Returns a new image of the painting, named `paintName`; null when nothing was painted.
  std::shared_ptr<engine::Image> getPaint() const;
  /// Loads the saved painting of a surface of that size, at half its resolution with `useThumb`. Returns null when it
  /// is missing or damaged.
  static engine::TextureRef loadPaint(const std::string& name, engine::Size, const PartOptions&);

  /// Returns the shape that shows the paper.
  const std::shared_ptr<engine::Shape>& view() const { return view_; }
  /// Lets another shape, wherever it lies, show the paper from now on. The old one stays, and gets its size on the
  /// screen.
  void replaceView(std::shared_ptr<engine::Shape>);
  /// Returns null with the option `noShadow`.
  const std::shared_ptr<Shadow>& shadow() const { return shadow_; }
  /// Return the paint layer, on which drawing is off at first, and the outline. With the option `noCanvas` there is
  /// neither, and no point lies on the surface.
  const std::shared_ptr<MaskedCanvas>& canvas() const { return canvas_; }
  const std::optional<Poly>& polygon() const { return polygon_; }

  /// Whether a point in content coordinates is on the paper.
  bool polygonContains(engine::Point content) const { return polygon_ && polygon_->contains(content); }
  /// Whether it is on the paper, or near enough to a small or thin piece to pick that up.
  bool shapeContains(engine::Point content) const;

 protected:
  /// Fills `view_` with a paper.
  virtual void showMaterial(const std::string& textureFile) = 0;
  /// Lays the paint layer on top. Fingers get `reach` units of room across thin parts.
  void addCanvas(engine::Size, Poly outline, MaskedCanvas::MakeView, double reach);

  /// The least width and height of the area that takes touches, in its own units.
  static constexpr double smallestTouch = 140;
  std::shared_ptr<Shadow> shadow_;
  std::shared_ptr<engine::Shape> view_;

 private:
  void showColor();

  std::string materialName_, color_;
  engine::Color slotColor_;
  std::shared_ptr<MaskedCanvas> canvas_;
  std::optional<Poly> polygon_, touchArea_;
};

}  // namespace app
