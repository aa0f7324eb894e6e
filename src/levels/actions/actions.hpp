#pragma once
// The actions that a level's triggers can use. Each file of this folder adds those of one family; the function that
// gives them all to a host is `app::levelActions()`, which knows the actions with paper characters too.

#include "levels/triggers/action.hpp"

namespace levels {

void addObjectActions(ActionManager&);  // destroy
void addCarActions(ActionManager&);     // speed, stop, car_..., game_end, camera...

}  // namespace levels
