#pragma once
// Shows a child who can't read what comes next. A pale head waits on the halo, and later a pale body under the chin. An
// arrow of wandering dashes leads there, and to a face without eyes, from a part in the picker bar, and now and then a
// pale copy of that part glides along it. Each goes once its part is in place. A body that lies apart from the head has
// an arrow to the chin. In a course the guide then beckons to the other parts of the model, until the child has one for
// each: the tab hops, and once it is chosen, the part. Copies and hops come only when nothing has changed for a while.
// All stand still while the screen is left alone.

#include <optional>
#include <vector>

#include "app/screens/editor/parts_picker.hpp"
#include "app/screens/editor/role_manager.hpp"

namespace app {

class PartGuide {
 public:
  /// `desk` is the group in which the character stands, with the pictures "pale-head" and "pale-body" behind it. The
  /// arrow goes to the bottom of `above`.
  PartGuide(engine::Group& desk, engine::Group& above, const RoleManager&, PartsPicker&, const PickerConfig&);

  /// Begins a step. `place` is the middle of the halo on the screen.
  void prepareTo(Step, engine::Point place);
  /// Call it whenever a part has come, gone or been moved, and when another tab is chosen.
  void update();
  /// Hides the hints while another page has the fingers.
  void setShown(bool shown);
  /// Asks for no eyes on this head, which has those of a photo or is that of a friend who was finished before.
  void leaveEyes(PartRef head) { withoutEyes_ = std::move(head); }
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
  /// Returns the type of part that the step begins with, while the character has none: a head, eyes, or a body while
  /// there is nothing but the head.
  std::optional<PartType> firstType() const;
  /// Returns the parts of the model that the child still lacks of a type. Any part counts for one of them.
  std::vector<PartChoice> missing(PartType) const;
  /// Returns the part that the child should pull out next, if the guide has one in mind.
  std::optional<PartChoice> nextPart() const;
  Place nextPlace() const;
  void follow();
  void layArrow(engine::Point from, const Place& to);
  void beckon();
  void sendCopy();

  engine::Group& desk_;
  const RoleManager& roleMgr_;
  PartsPicker& picker_;
  const PickerConfig& config_;
  const std::shared_ptr<engine::DisplayObject> paleHead_, paleBody_;
  const std::shared_ptr<engine::Group> arrow_;
  std::shared_ptr<engine::DisplayObject> point_;
  std::vector<std::shared_ptr<engine::DisplayObject>> dashes_;

  double wandered_ = 0;  // how far the first dash is on its way, in units

  Step step_ = Step::face;
  engine::Point halo_;
  PartRef apart_, withoutEyes_;
  std::optional<PartChoice> next_;
  bool headStands_ = false;  // it no longer moves to its place for the step
  bool shown_ = true, sendsCopies_ = true;
  lib::TimerManager timers_;
  engine::TimerRef beckoning_;
  lib::TransitionManager gliding_;
  engine::ScopedSubscription frames_;
};

}  // namespace app
