#pragma once
// Shows a child who can't read where the next part goes. A pale head waits on the halo, and later a pale body under the
// chin. An arrow of wandering dashes leads there from the picker bar, and now and then a pale copy of the first part
// glides along it. Each goes once its part is in place. A body that lies apart from the head has an arrow to the chin.
// All stand still while the screen is left alone.

#include <vector>

#include "app/screens/editor/parts_picker.hpp"
#include "app/screens/editor/role_manager.hpp"

namespace app {

class PartGuide {
 public:
  /// `desk` is the group in which the character stands, with the pictures "pale-head" and "pale-body" behind it. The
  /// arrow goes to the bottom of `above`.
  PartGuide(engine::Group& desk, engine::Group& above, const RoleManager&, const PartsPicker&);

  /// Begins a step. `place` is the middle of the halo on the screen.
  void prepareTo(Step, engine::Point place);
  /// Call it whenever a part has come, gone or been moved.
  void update();
  /// Hides the hints while another page has the fingers.
  void setShown(bool shown);
  /// The child has pulled out a part, so this step needs no more copies.
  void stopCopies();

 private:
  /// A round place on the screen for a part.
  struct Place {
    engine::Point middle;
    double radius;
  };
  /// Returns a body that lies apart from the head; null if there is none, or if another one touches the head.
  PartRef bodyApart() const;
  bool awaitsFirstPart() const;
  Place nextPlace() const;
  void follow();
  void layArrow(engine::Point from, const Place& to);
  void sendCopy();

  engine::Group& desk_;
  const RoleManager& roleMgr_;
  const PartsPicker& picker_;
  const std::shared_ptr<engine::DisplayObject> paleHead_, paleBody_;
  const std::shared_ptr<engine::Group> arrow_;
  std::shared_ptr<engine::DisplayObject> point_;
  std::vector<std::shared_ptr<engine::DisplayObject>> dashes_;

  double wandered_ = 0;  // how far the first dash is on its way, in units

  Step step_ = Step::face;
  engine::Point halo_;
  PartRef apart_;
  bool headStands_ = false;  // it no longer moves to its place for the step
  bool shown_ = true, sendsCopies_ = true;
  lib::TimerManager timers_;
  lib::TransitionManager gliding_;
  engine::ScopedSubscription frames_;
};

}  // namespace app
