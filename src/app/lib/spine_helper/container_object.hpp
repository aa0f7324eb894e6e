#pragma once
// The piece of paper in one slot of a drawn part: its picture, or other paper in the picture's form. On a mesh
// attachment, paper, paint and shadow bend together.

#include "app/lib/spine_helper/paper_surface.hpp"
#include "app/lib/spine_helper/part_options.hpp"
#include "app/lib/spine_helper/skeleton_file.hpp"

namespace app {

class ContainerObject : public PaperSurface {
 public:
  /// `saved`: what a document holds for it, if anything.
  ContainerObject(const SkeletonFile&, const engine::skeleton::Slot&, const PartOptions&, const SurfaceData* saved);

 protected:
  void showMaterial(const std::string& textureFile) override;

 private:
  /// A picture of the surface's size, as far as it lies on the paper.
  std::shared_ptr<engine::Shape> createMaskedView(const engine::TextureRef&) const;

  const std::shared_ptr<const engine::skeleton::Attachment> attachment_;
  engine::TextureRef form_;
};

}  // namespace app
