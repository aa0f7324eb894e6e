/*
 * Walks the parts of a role, from each part to its members, to store them, collect their paintings
 * or add up their cost. All three walks take their members from `membersOf`, so they agree on what
 * belongs to the character. Storing is the one that changes the parts, since it may move their
 * origins. The budget walk stops at the first charge that is refused.
 */
#include "app/character/character_writer.hpp"

#include <algorithm>

#include "app/character/character_budget.hpp"
#include "app/character/draw_config.hpp"
#include "app/character/head_group.hpp"
#include "app/character/spine_partial.hpp"
#include "lib/graphics/display_ext.hpp"

namespace app {
namespace character_writer {

/// Returns the members, the lowest first, without children whose membership has ended.
std::vector<PartRef> membersOf(CharacterPart& part) {
  if (!part.members()) return {};
  auto members = partsIn(*part.members());
  std::erase_if(members, [&](const PartRef& member) { return !part.members()->include(*member); });
  return members;
}

CharacterElement placed(PartKind kind, const engine::DisplayObject& object) {
  CharacterElement element{.spineType = kind};
  element.transform = {object.position(), object.xScale(), object.yScale(), object.rotation()};
  const engine::Point worldScale = lib::getWorldScale(object);
  element.world = {lib::getWorldPos(object), worldScale.x, worldScale.y, lib::getWorldRotation(object)};
  return element;
}

CharacterElement elementOf(CharacterPart& part) {
  const auto* cut = dynamic_cast<const CutPart*>(&part);
  // This must come before any position is read, since it shifts the children too: both the part's
  // transform and those of its pieces are then relative to the middle. Other drawn parts keep
  // their origin.
  if (cut || part.isFace()) part.centering();

  CharacterElement element = placed(part.spineType, part);
  element.type = part.type;
  element.spine = part.spineName;
  if (const auto* partial = dynamic_cast<const SpinePartial*>(&part)) element.partials = partial->partials;
  if (const auto* face = dynamic_cast<const HeadGroup*>(&part)) element.offsets = face->toData();
  if (cut) {
    // Pieces enter `children` ahead of the members, told apart by their kind `cutoff`.
    for (const CutoffObjectFree* piece : cut->pieces()) {
      element.children.push_back(placed(PartKind::cutoff, *piece));
      element.children.back().piece = piece->toPieceData();
    }
  } else if (part.spineType != PartKind::eye) {
    // Eyes are stored without surfaces, and are also rebuilt without any. Records are keyed by
    // name, so surfaces of one part need different names.
    for (const PaperSurface* surface : part.surfaces()) element.surfaces[surface->name] = surface->toData();
  }
  for (const PartRef& member : membersOf(part)) element.children.push_back(elementOf(*member));
  return element;
}

void addPaints(CharacterPart& part, std::vector<std::shared_ptr<engine::Image>>& paints) {
  for (const PaperSurface* surface : part.surfaces())
    if (auto paint = surface->getPaint()) paints.push_back(std::move(paint));
  for (const PartRef& member : membersOf(part)) addPaints(*member, paints);
}

/// Charges a surface with the painting that it has or may get. Only a cut piece has a cost of its own.
bool chargeSurface(CharacterBudget& budget, const PaperSurface& surface) {
  // A surface without a canvas costs nothing.
  if (!surface.canvas()) return true;
  const engine::Size size = surface.canvas()->size();
  const auto* piece = dynamic_cast<const CutoffObjectFree*>(&surface);
  if (piece && !budget.takePiece(size, 1, piece->toPieceData().vertices.size())) return false;
  // Adding 1 covers rounding up: a width of 100.5 may need 101 pixels and is charged as 101.5.
  return budget.takePainting((size.width + 1) * (size.height + 1), 0);  // a file has whole pixels
}

/// Parts count at scale 1. The budget's drawn area is so much larger than its pixels that it leaves the slider room.
bool chargePart(CharacterBudget& budget, CharacterPart& part) {
  const bool taken = part.spine() ? budget.takeDrawnPart(traits(part.type).wh, 1) : budget.takeCutPart();
  // The part is charged first, then its paper, then its members. A refusal leaves the earlier
  // charges in the budget, which is therefore of no use afterwards.
  return taken &&
         std::ranges::all_of(part.surfaces(), [&](const PaperSurface* each) { return chargeSurface(budget, *each); }) &&
         std::ranges::all_of(membersOf(part), [&](const PartRef& member) { return chargePart(budget, *member); });
}

}  // namespace character_writer

CharacterDocument toData(engine::Group& role) {
  using namespace character_writer;
  // Only the scale and the elements are filled in; the source, free mode and budget keep their
  // defaults.
  CharacterDocument document{.roleScale = drawConfig().roleScale};
  for (const PartRef& part : partsIn(role)) document.info.push_back(elementOf(*part));
  return document;
}

std::vector<std::shared_ptr<engine::Image>> getPaints(const engine::Group& role) {
  using namespace character_writer;
  std::vector<std::shared_ptr<engine::Image>> paints;
  for (const PartRef& part : partsIn(role)) addPaints(*part, paints);
  return paints;
}

bool fitsBudget(const std::vector<PartRef>& parts) {
  // One budget serves the whole list, so parts that fit singly can fail together. An empty list
  // fits.
  CharacterBudget budget;
  return std::ranges::all_of(parts, [&](const PartRef& part) { return character_writer::chargePart(budget, *part); });
}

}  // namespace app
