#pragma once
// The piece of paper in one slot of a drawn part: its picture, or other paper in the picture's form. On a mesh
// attachment, paper, paint and shadow bend together.

#include "app/character/paper_surface.hpp"
#include "app/character/part_options.hpp"
#include "app/character/skeleton_file.hpp"

namespace app {

class ContainerObject : public PaperSurface {
 public:
  /// `saved` is what a document holds for this slot; null for a part fresh from the picker.
  ContainerObject(const SkeletonFile&, const engine::skeleton::Slot&, const PartOptions&, const SurfaceData* saved);

  /// Draws an object over the paint and removes it. Its origin goes to the middle of the paper, and its units are the
  /// paper's own, however large that is on the screen. What lies beside the paper is not kept.
  void paint(const std::shared_ptr<engine::DisplayObject>&);

 protected:
  void showMaterial(const std::string& textureFile) override;

 private:
  /// Returns a shape that shows a texture of the surface's size, masked by the paper's form.
  std::shared_ptr<engine::Shape> createMaskedView(const engine::TextureRef&) const;

  const std::shared_ptr<const engine::skeleton::Attachment> attachment_;
  engine::TextureRef form_;
};

/// For a slot that an artist wants to look otherwise than `ContainerObject` does: returns its picture joined with a
/// paper by an effect, as the settings of the slot or of the whole skeleton name them, such as
/// "composite=custom.alpha_mask;paper=textures/large/1.jpg". Returns null without an effect, or with "composite=0".
std::shared_ptr<engine::Shape> createCompositePaint(const SkeletonFile&, const engine::skeleton::Slot&);

}  // namespace app
