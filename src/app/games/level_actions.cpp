#include "app/games/level_actions.hpp"

#include "levels/actions/actions.hpp"

namespace app {

levels::ActionManager levelActions() {
  levels::ActionManager actions;
  levels::addObjectActions(actions);
  levels::addCarActions(actions);
  return actions;
}

}  // namespace app
