#pragma once
// A piece of paper that the child cut out with a finger. It keeps the pattern that it had on the sheet.
//
//   if (auto piece = CutoffObjectFree::create({{.material = "large/1"}, loop})) group->addCutoff(piece);

#include <memory>
#include <vector>

#include "app/character/paper_surface.hpp"
#include "app/character/part_options.hpp"

namespace app {

class CutoffObjectFree : public PaperSurface {
 public:
  /// Returns a piece that stands where it was cut, or null for an outline that has no area or that crosses or touches
  /// itself.
  [[nodiscard]] static std::shared_ptr<CutoffObjectFree> create(const CutPieceData&, const PartOptions& = {});
  const char* kind() const override { return "piece"; }

  /// Returns the data from which `create` makes this piece again.
  CutPieceData toPieceData() const { return {toData(), shapeVertices_}; }
  /// Returns all about the piece as one record, for whoever looks at it from outside: form, paper, paint and place.
  engine::Json serialize() const;
  /// Returns the corners of its outline in its own coordinates, whose origin is the middle of its box.
  const std::vector<engine::Point>& corners() const { return corners_; }
  /// Returns a new white mesh of its form, centred on the origin.
  std::shared_ptr<engine::Mesh> cloneMesh() const;

  /// Show and take away a rim around the paper whose colour changes.
  void showSelectedOutline();
  void hideSelectedOutline();
  /// Widen the shadow while a finger holds the piece, and narrow it again. Only the wide one needs a texture.
  void shadowExpand();
  void shadowReset();
  /// With an alpha below 1, shows only the paper, faded. With 1, shows shadow and paint again.
  void setDragAlpha(double);
  /// While the cutting sheet covers it, the piece is a faint shade with a dotted outline and takes no gestures. The
  /// second call restores it.
  void showContourWhenCovered();
  void showAllWhenNotCovered();

  /// Returns the dotted outline by which a hidden piece is found. The first call makes it, hidden, on the stage, from
  /// where it may be moved into any group. Every call aligns it with the piece. It is removed with the piece.
  const std::shared_ptr<engine::Mesh>& createOutline();
  void clearOutline();

 protected:
  void showMaterial(const std::string& textureFile) override;
  void onRemove() override { clearOutline(); }

 private:
  CutoffObjectFree(const CutPieceData&, const lib::Polygon&, std::vector<std::uint32_t> triangles, const PartOptions&);
  void replaceShadow(std::shared_ptr<Shadow>);
  /// Hides all children but the given one. With null, shows them all again.
  void showOnly(const DisplayObject*);

  const std::vector<engine::Point> shapeVertices_;  // the outline as it was cut, in the sheet's coordinates
  engine::Bounds ofSheet_;                          // the box of that outline
  std::vector<engine::Point> corners_;
  const std::vector<std::uint32_t> triangles_;
  std::shared_ptr<engine::Mesh> outline_, rim_;
  std::optional<bool> outlineWasVisible_;  // is set while the sheet covers the piece
};

}  // namespace app
