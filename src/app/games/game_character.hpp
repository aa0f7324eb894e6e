#pragma once
// The characters of the games.
//
//   auto guest = spawnCharacter(*window, course.source());
//   guest->setScale(guest->scaleToFit({260, 370}));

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

}  // namespace app
