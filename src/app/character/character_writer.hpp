#pragma once
// From the parts on the screen to what is stored: the reverse of `CombinationObject`. To write a whole work, call
// `Works::save` instead.
//
//   const engine::Json stored = toData(*roleGroup).toJson();

#include "app/character/character_part.hpp"

namespace app {

/// Returns the document of the parts among the group's children, with their places in the group's coordinates and this
/// device's `roleScale`. Other children are passed over. Faces and cut parts are stored by their middle, so their
/// origins move there; nothing moves on the screen.
CharacterDocument toData(engine::Group& role);

/// Returns the paintings of all these parts and their members, each named as the document names it. The images have
/// the size of their paper and are in no group. A surface that was never painted gives none.
std::vector<std::shared_ptr<engine::Image>> getPaints(const engine::Group& role);

/// Whether a work of these parts would be loaded whole again, within the `CharacterBudget`, even if every piece of its
/// paper were painted. A part that is listed twice counts twice.
bool fitsBudget(const std::vector<PartRef>&);

}  // namespace app
