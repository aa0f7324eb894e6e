#include "levels/actions/actions.hpp"

namespace levels {
namespace {

/// Removes the target.
struct Destroy : Action {
  using Action::Action;
  void run() override { target().remove(); }
};

}  // namespace

void addObjectActions(ActionManager& actions) { actions.add<Destroy>("destroy"); }

}  // namespace levels
