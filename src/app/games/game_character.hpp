#pragma once
// The characters of the games.
//
//   auto friend = spawnCharacter(*window, course.source());
//   shrinkToFit(*friend, {260, 370});

#include <memory>
#include <string>

#include "app/lib/spine_helper/tools/spine_monster.hpp"

namespace app {

/// Returns the last part of the character's folder: "5" for "assets/course/5/".
std::string characterName(const CharacterSource&);

/// Builds the character on top of `parent`, named by `characterName`. A missing or damaged document gives a character
/// without parts, which plays nothing.
std::shared_ptr<SpineMonster> spawnCharacter(engine::Group& parent, const CharacterSource&,
                                             PartOptions = PartOptions::playing());

/// Sets the scale at which the character, at rest, fits into a box in its parent's units. It is never above 1.
void shrinkToFit(SpineMonster&, engine::Size box);

}  // namespace app
