#pragma once
// What all drawn parts share: a skeleton with paper in its slots, about the part's origin, and a thumbnail for outline
// and drop shadow. The right one of a pair, "eye/3_r", is the left one mirrored.

#include "app/character/character_part.hpp"
#include "app/character/part_options.hpp"
#include "app/character/spine_animation.hpp"

namespace app {

class SpineAnimeCombine : public CharacterPart {
 public:
  /// Whether the app has a drawn part of this full name.
  static bool exists(const std::string& spineName);

  std::vector<PaperSurface*> surfaces() const override;
  SpineAnimation* spine() const override { return spine_.get(); }
  /// Returns a number from the artist's settings for this part; 1 when the key is missing.
  double getRoleConfigBykey(std::string_view key) const { return file_->rootConfig.number(key, 1); }
  /// Returns those for one of its surfaces.
  lib::Settings customData(const PaperSurface&) const;

 protected:
  SpineAnimeCombine(PartKind, PartType, const std::string& spineName, PartOptions, SurfaceRecords);
  /// Makes the skeleton, standing still. Each subclass calls it in its constructor, so that its `createImage` is used.
  void build();
  /// Makes the object for a slot; by default a paper surface with the part's options.
  virtual std::shared_ptr<engine::DisplayObject> createImage(const engine::skeleton::Slot&);
  std::shared_ptr<engine::DisplayObject> createSurface(const engine::skeleton::Slot&, const PartOptions&);

  SelectedOutline makeSelectedOutline() override { return {addThumbnail(file_->name)}; }
  /// Inserts a thumbnail behind the skeleton, at the same size. Returns null when there is no such thumbnail.
  std::shared_ptr<engine::Shape> addThumbnail(const std::string& name);

  const std::shared_ptr<const SkeletonFile> file_;
  const PartOptions options_;

 private:
  const SurfaceRecords saved_;
  std::shared_ptr<SpineAnimation> spine_;
};

}  // namespace app
