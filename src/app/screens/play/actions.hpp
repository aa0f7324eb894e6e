#pragma once
// What the friend of a `ShowPage` can do. One action runs at a time; when it is done it begins "idle" again.
//
//   idle       looks at fingers, blinks, and answers to a touch on its face
//   boring     after 10 s without a touch: it yawns. A touch wakes it
//   sleeping   after 10 s more. A touch wakes it, but not in the first 3 s
//   take_photo, play_test
//   play_TYPE  for each thing: food is eaten, an instrument is played, a present is opened
//
// The variants are rows of the tables in actions.cpp.

#include "lib/logic/action_manager.hpp"

namespace app {

class ShowPage;
class SpineMonster;

/// Registers all of them. Each takes `ActionProperties`.
void registerActions(ShowPage&, lib::ActionManager&);

/// Teaches a character's body the moves that go with them, which the dances lack: those of the template "roles1/play".
void learnMoves(SpineMonster&);

}  // namespace app
