#include "app/screens/editor/face_part_drop.hpp"

#include "app/character/member_container.hpp"
#include "app/character/paper_surface.hpp"
#include "app/screens/editor/editor_sounds.hpp"
#include "app/screens/editor/placement_rules.hpp"

namespace app {
namespace {

/// Whether a part of the type `upper` can stand on one of the type `lower`.
bool carries(PartType lower, PartType upper) {
  if (upper == PartType::hat) return lower == PartType::hair;
  return upper == PartType::horn && (lower == PartType::hair || lower == PartType::horn);
}

/// Returns the head's own papers, and on a drawn head also the members that carry the part.
std::vector<Ground> groundsFor(const CharacterPart& part, CharacterPart& head) {
  std::vector<Ground> grounds;
  const auto add = [&](const auto& ground) {
    grounds.push_back({ground.toContent({}), ground.contentHeight(),
                       [&ground](engine::Point point) { return ground.polygonContains(point); }});
  };
  for (const PaperSurface* surface : head.surfaces()) add(*surface);
  if (head.spineType == PartKind::head)
    head.members()->eachMember([&](const CharacterPart& member) {
      if (&member != &part && carries(member.type, part.type)) add(member);
    });
  return grounds;
}

}  // namespace

void FacePartDrop::adoptMembers() {
  CharacterPart& head = *roleMgr_.head();
  head.members()->eachMember([&](CharacterPart& member) {
    member.initScaleValue = memberScale(member, head);
    drag_.makeDraggable(member, *this);
  });
}

bool FacePartDrop::canStay(const CharacterPart& part) const {
  const PartRef& head = roleMgr_.head();
  return head && checkRegion(part.type, part.toContent({}), {part.contentWidth(), part.contentHeight()},
                             groundsFor(part, *head));
}

void FacePartDrop::drop(const PartRef& part, bool moved) {
  const bool isNew = !roleMgr_.holds(*part);
  if (!roleMgr_.addMember(part))
    editorSounds(scene_).blockVanish();
  else if (moved)
    editorSounds(scene_).blockPlace();
  if (isNew) {
    part->initScaleValue = part->xScale();
    drag_.makeDraggable(*part, *this);
  }
  scaling_.setCurrentScaleTarget(*part);
}

}  // namespace app
