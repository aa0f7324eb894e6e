#pragma once
// One piece of paper of a character, drawn or cut out: what the editor paints on, covers with other paper and saves.
// From the bottom up it holds a shadow, the paper and the paint. Its origin is the middle of the paper.

#include <optional>
#include <string>

#include "app/lib/graphics/masked_canvas.hpp"
#include "app/lib/graphics/shadow.hpp"
#include "app/lib/spine_helper/character_document.hpp"
#include "app/lib/spine_helper/part_options.hpp"

namespace app {

class PaperSurface : public engine::Group {
 public:
  PaperSurface();
  const char* kind() const override { return "surface"; }

  /// "texture_default" or "large/<id>"; empty while a drawn part shows its own picture.
  const std::string& materialName() const { return materialName_; }
  void changeMaterial(const std::string& name);

  /// Under which the painting is saved next; new for every surface.
  const std::string paintName;
  SurfaceData toData() const { return {materialName_, paintName}; }
  /// The painting, named `paintName`; nothing when there is none.
  std::shared_ptr<engine::Image> getPaint() const;
  /// Loads a work's saved painting, at half its resolution with `useThumb`. Returns null when it is missing or damaged.
  static engine::TextureRef loadPaint(const std::string& name, const PartOptions&);

  const std::shared_ptr<engine::Shape>& view() const { return view_; }
  /// Nothing with `noShadow`.
  const std::shared_ptr<Shadow>& shadow() const { return shadow_; }
  /// These two: nothing with `noCanvas`, and then no point lies on the surface. Drawing is off at first.
  const std::shared_ptr<MaskedCanvas>& canvas() const { return canvas_; }
  const std::optional<Poly>& polygon() const { return polygon_; }

  /// Is this point of the screen on the paper?
  bool polygonContains(engine::Point content) const { return polygon_ && polygon_->contains(content); }
  /// Or near enough to a small or thin one to pick it up?
  bool shapeContains(engine::Point content) const;

 protected:
  /// Fills `view_` with a paper.
  virtual void showMaterial(const std::string& textureFile) = 0;
  /// Lays the paint layer on top. Fingers get `reach` units of room across thin parts.
  void addCanvas(engine::Size, Poly outline, MaskedCanvas::MakeView, double reach);

  /// A surface is never smaller for a finger.
  static constexpr double smallestTouch = 140;
  std::shared_ptr<Shadow> shadow_;
  std::shared_ptr<engine::Shape> view_;

 private:
  std::string materialName_;
  std::shared_ptr<MaskedCanvas> canvas_;
  std::optional<Poly> polygon_, touchArea_;
};

}  // namespace app
