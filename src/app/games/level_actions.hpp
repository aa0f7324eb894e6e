#pragma once

#include "levels/triggers/action.hpp"

namespace app {

/// Returns all actions that levels can use. Every host of a level passes them on, so that a level plays anywhere.
levels::ActionManager levelActions();

// Those with animated figures.
void addRoleActions(levels::ActionManager&);    // spine
void addDoodleActions(levels::ActionManager&);  // doodle, place_doodle, doodle_complete

}  // namespace app
