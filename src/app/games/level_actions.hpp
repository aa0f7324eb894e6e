#pragma once

#include "levels/triggers/action.hpp"

namespace app {

/// Returns all actions that levels can use. Every host of a level passes them on, so that a level plays anywhere.
levels::ActionManager levelActions();

}  // namespace app
