#pragma once
// What becomes of eyes, mouths, hair and the other face parts when they are dropped: on the head they become its
// members, and beside it they vanish.

#include "app/screens/editor/part_drag.hpp"

namespace app {

class FacePartDrop : public DropZone {
 public:
  FacePartDrop(lib::Context& scene, RoleManager& roleMgr, PartDrag& drag, PartScaling& scaling)
      : scene_(scene), roleMgr_(roleMgr), drag_(drag), scaling_(scaling) {}

  /// Whether fingers take the head's members one by one. If not, a finger on them takes the head.
  void makeHeadMemberDraggable(bool draggable) { draggable_ = draggable; }
  /// Makes the members of a saved head ready for fingers and slider.
  void adoptMembers();

  bool canPickUp(const CharacterPart&) const override { return draggable_; }
  bool canStay(const CharacterPart&) const override;
  /// Also takes a part that no finger brought, such as a freshly cut one. There must be a head.
  void drop(const PartRef&, bool moved) override;

 private:
  lib::Context& scene_;
  RoleManager& roleMgr_;
  PartDrag& drag_;
  PartScaling& scaling_;
  bool draggable_ = false;
};

}  // namespace app
