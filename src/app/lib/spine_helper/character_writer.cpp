/*
 * Turns a role's parts into a document, and collects the paintings that go with it. Both walks go
 * from the role's direct children down through the members of each part, lowest first. A surface's
 * record holds its paintName and its image carries the same name, which ties the two results
 * together.
 */
#include "app/lib/spine_helper/character_writer.hpp"

#include "app/lib/spine_helper/draw_config.hpp"
#include "app/lib/spine_helper/head_group.hpp"
#include "app/lib/spine_helper/spine_partial.hpp"

namespace app {
namespace character_writer {

std::vector<CharacterPart*> partsOf(const engine::Group& group) {
  std::vector<CharacterPart*> parts;
  for (const auto& child : group.children())
    if (auto* part = dynamic_cast<CharacterPart*>(child.get())) parts.push_back(part);
  return parts;
}

/// The lowest first, without those that are on their way out.
std::vector<CharacterPart*> membersOf(CharacterPart& part) {
  // Only faces have a member container, so for other parts the walk ends here.
  if (!part.members()) return {};
  auto members = partsOf(*part.members());
  // A removed member stays a child until its caller takes it away; without this filter it would
  // still be saved.
  std::erase_if(members, [&](const CharacterPart* member) { return !part.members()->include(*member); });
  return members;
}

CharacterElement placed(PartKind kind, const engine::DisplayObject& object) {
  CharacterElement element{.spineType = kind};
  element.transform = {object.position(), object.xScale(), object.yScale(), object.rotation()};
  element.world.position = object.contentBounds().centre();
  // The walk starts at the object itself and goes up to the root, so a member at 0.5 in a face at
  // 0.8 contributes a factor of 0.4. Rotations are added up.
  for (const engine::DisplayObject* level = &object; level; level = level->parent()) {
    element.world.xScale *= level->xScale();
    element.world.yScale *= level->yScale();
    element.world.rotation += level->rotation();
  }
  return element;
}

CharacterElement elementOf(CharacterPart& part) {
  const auto* cut = dynamic_cast<const CutPart*>(&part);
  // This must come before the position is read, because it moves the origin to the middle by which
  // a document places the part. Nothing shifts on the screen, but the part itself is changed.
  if (cut || part.isFace()) part.centering();

  CharacterElement element = placed(part.spineType, part);
  element.type = part.type;
  element.spine = part.spineName;
  if (const auto* partial = dynamic_cast<const SpinePartial*>(&part)) element.partials = partial->partials;
  if (const auto* face = dynamic_cast<const HeadGroup*>(&part)) element.offsets = face->toData();
  if (cut) {
    for (const CutoffObjectFree* piece : cut->pieces()) {
      element.children.push_back(placed(PartKind::cutoff, *piece));
      element.children.back().piece = piece->toPieceData();
    }
  } else if (part.spineType != PartKind::eye) {
    for (const PaperSurface* surface : part.surfaces()) element.surfaces[surface->name] = surface->toData();
  }
  // Members follow the part's own cut pieces in the same list; the pieces are told apart by their
  // kind, cutoff.
  for (CharacterPart* member : membersOf(part)) element.children.push_back(elementOf(*member));
  return element;
}

void addPaints(CharacterPart& part, std::vector<std::shared_ptr<engine::Image>>& paints) {
  // Surfaces that were never painted give null and are left out, so there can be fewer paints than
  // surfaces.
  for (const PaperSurface* surface : part.surfaces())
    if (auto paint = surface->getPaint()) paints.push_back(std::move(paint));
  for (CharacterPart* member : membersOf(part)) addPaints(*member, paints);
}

}  // namespace character_writer

CharacterDocument toData(engine::Group& role) {
  using namespace character_writer;
  CharacterDocument document{.roleScale = drawConfig().roleScale};
  for (CharacterPart* part : partsOf(role)) document.info.push_back(elementOf(*part));
  return document;
}

std::vector<std::shared_ptr<engine::Image>> getPaints(const engine::Group& role) {
  using namespace character_writer;
  std::vector<std::shared_ptr<engine::Image>> paints;
  for (CharacterPart* part : partsOf(role)) addPaints(*part, paints);
  return paints;
}

}  // namespace app
