/*
 * Collects the level actions in one table: each group adds its own, first those of the levels
 * library, then the two with animated figures, and the caller gets the table by value.
 */
#include "app/games/level_actions.hpp"

#include "levels/actions/actions.hpp"

namespace app {

levels::ActionManager levelActions() {
  levels::ActionManager actions;
  levels::addCarActions(actions);
  levels::addDragActions(actions);
  levels::addEffectActions(actions);
  levels::addJointActions(actions);
  levels::addLogicActions(actions);
  levels::addMiniGameActions(actions);
  levels::addMotionActions(actions);
  levels::addObjectActions(actions);
  levels::addSoundActions(actions);
  levels::addWaterActions(actions);
  levels::addWeatherActions(actions);
  addDoodleActions(actions);
  addRoleActions(actions);
  return actions;
}

}  // namespace app
