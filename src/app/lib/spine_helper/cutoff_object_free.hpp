#pragma once
// A piece of paper that the child cut out with a finger. It keeps the pattern that it had on the sheet.
//
//   if (auto piece = CutoffObjectFree::create({{.material = "large/1"}, loop})) group->addCutoff(piece);

#include <memory>
#include <vector>

#include "app/lib/spine_helper/paper_surface.hpp"
#include "app/lib/spine_helper/part_options.hpp"

namespace app {

class CutoffObjectFree : public PaperSurface {
 public:
  /// It stands where it was cut. Nothing for an outline that makes no piece: one without area, or one that crosses or
  /// touches itself.
  [[nodiscard]] static std::shared_ptr<CutoffObjectFree> create(const CutPieceData&, const PartOptions& = {});
  const char* kind() const override { return "piece"; }

  /// What makes the piece again.
  CutPieceData toPieceData() const { return {toData(), shapeVertices_}; }
  /// In its own coordinates.
  const std::vector<engine::Point>& corners() const { return corners_; }
  /// Its form in white, about the origin.
  std::shared_ptr<engine::Mesh> cloneMesh() const;

  /// While a finger holds it, and at rest.
  void shadowExpand();
  void shadowReset();
  /// Below 1 only its paper shows, and pale.
  void setDragAlpha(double);
  /// While another piece is being cut it is a faint shade with its dotted outline, and takes no gestures.
  void showContourWhenCovered();
  void showAllWhenNotCovered();

  /// The dotted line by which a hidden piece is found. It begins hidden in the stage and may be put into any group;
  /// every call lays it over the piece. It goes with the piece.
  const std::shared_ptr<engine::Mesh>& createOutline();
  void clearOutline();

 protected:
  void showMaterial(const std::string& textureFile) override;
  void onRemove() override { clearOutline(); }

 private:
  CutoffObjectFree(const CutPieceData&, const lib::Polygon&, std::vector<std::uint32_t> triangles, const PartOptions&);
  /// Of its children; without one, all.
  void showOnly(const DisplayObject*);

  const std::vector<engine::Point> shapeVertices_;  // on the sheet
  engine::Bounds ofSheet_;
  std::vector<engine::Point> corners_;
  const std::vector<std::uint32_t> triangles_;
  std::shared_ptr<engine::Mesh> outline_;
  std::optional<bool> outlineWasVisible_;  // while covered
};

}  // namespace app
