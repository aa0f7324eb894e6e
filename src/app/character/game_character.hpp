#pragma once
// The characters of the games. Each is named after its folder: "5" for "assets/course/5/". A missing or damaged
// document gives a character without parts, which plays nothing.
//
//   auto guest = spawnCharacter(context, *window, course.source());
//   guest->setScale(guest->scaleToFit({260, 370}));

#include <memory>

#include "app/character/spine_monster.hpp"
#include "lib/context.hpp"

namespace app {

/// Builds a character on top of `parent`. It freezes whenever the context is paused.
std::shared_ptr<SpineMonster> spawnCharacter(lib::Context&, engine::Group& parent, const CharacterSource&);
/// Builds one that no pause stops, as a popup needs.
std::shared_ptr<SpineMonster> loadCharacter(engine::Group& parent, const CharacterSource&, PartOptions);

// Building a character takes longer than a frame. So a game builds all that it needs behind the curtain, and retires
// each while it is off the stage.

/// Hides the character, brings it to rest and stops animating it. It stays in its parent.
void retire(SpineMonster&);
/// Shows and animates a retired character again.
void recall(SpineMonster&);

}  // namespace app
