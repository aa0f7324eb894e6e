#pragma once
// Makes the parts that come out of the pickers, and tells the sizes that they have when they are fresh.

#include "app/character/character_part.hpp"
#include "app/screens/editor/picker_config.hpp"
#include "engine/graphics/texture.hpp"

namespace app {

/// A plain picture that stands in for a part while a finger pulls it out of a list. At the same place and scale it
/// covers the real part, whose pictures are decoded beside the loop meanwhile.
class PartIcon : public CharacterPart {
 public:
  /// `thumbScale` is the size of the choice's large thumbnail relative to the part's own.
  PartIcon(PartChoice, double thumbScale);
  const char* kind() const override { return "icon"; }

  /// Returns the real part, in the icon's parent and at its place and scale. The icon is removed.
  PartRef becomeReal();

 protected:
  SelectedOutline makeSelectedOutline() override;

 private:
  std::shared_ptr<engine::Shape> addPicture(double border);

  const PartChoice choice_;
  const double thumbScale_;
  std::vector<engine::TextureRef> pictures_;
};

/// Returns what a finger pulls out of a list, without a parent and in the size that it will have on the screen: an icon
/// if there is one, but eyes and mouths are always real. Face parts are sized for `head` and need one; bodies and limbs
/// are sized for the group `role`.
PartRef newDragItem(const PartChoice&, const engine::Group& role, const CharacterPart* head);

/// Returns the middle of a face's lower edge on the screen, where a body belongs.
engine::Point chinOf(const CharacterPart& head);

/// Returns the scale at which a head stands while its face is built.
double headBuildScale(const CharacterPart& head);
/// Returns the scale at which a head is first put on its body.
double headCombineScale(const CharacterPart& head);
/// Returns the scale of a fresh member in the head's coordinates. It is also the middle of its size slider.
double memberScale(const CharacterPart& member, const CharacterPart& head);
/// Does the same for a body or a limb, in the role group's coordinates.
double bodyPartScale(const CharacterPart&);

}  // namespace app
