#pragma once
// Where heads, bodies and limbs go: they stay in the work region above the picker bar, and the head moves to its place
// for each step.

#include <optional>

#include "app/screens/editor/part_drag.hpp"
#include "app/screens/editor/step.hpp"

namespace app {

class PartPlacement : public DropZone {
 public:
  /// `pickerTop` is the y of the picker bar's upper edge on the screen.
  PartPlacement(lib::Context& scene, RoleManager&, PartDrag&, PartScaling&, double pickerTop);

  /// Rebuilds a saved character at the top of the screen. The head's place there is the one that it gets on its body.
  /// For a work from a taller or wider screen the role group is scaled down, which does not change what is saved.
  void load(const CharacterDocument&);
  /// Moves the head to its place for a step, and shows body and limbs in the last step only. That takes at most 500 ms,
  /// or no time without `animated`.
  void prepareTo(Step, bool animated);

  bool canPickUp(const CharacterPart&) const override;
  bool canStay(const CharacterPart&) const override;
  /// Also takes a part that no finger brought, such as a freshly cut one. A new face replaces the head.
  void drop(const PartRef&, bool moved) override;
  /// Moves a part back that has grown out of the work region, in `time` ms. A member of the head stays where it is.
  void keepInRegion(CharacterPart&, double time = 0);

 private:
  /// The middle of the head's face shape on the screen, and the head's scale.
  struct HeadPose {
    engine::Point face;
    double scale = 1;
  };
  HeadPose presentPose() const;
  HeadPose poseAbovePicker(double scaleRatio) const;
  HeadPose poseOnBody() const;
  void moveHead(const HeadPose&, double time, std::function<void()> onArrival = {});
  /// Returns the way that brings a dropped part to where it may rest. If it would get lost there, behind the others or
  /// under the buttons, the way is longer: a hand comes out at its side, and all else below.
  engine::Point wayIntoSight(const CharacterPart&) const;
  /// Whether a part that lies above this one, or a button, would take a finger at the point. With `countLower`, parts
  /// that lie below this one count as well.
  bool isCovered(const CharacterPart&, engine::Point, bool countLower) const;
  void move(CharacterPart&, engine::Point way, double time);

  lib::Context& scene_;
  RoleManager& roleMgr_;
  PartDrag& drag_;
  PartScaling& scaling_;
  const double pickerTop_;
  const engine::Bounds workRegion_;  // reaches a little into the picker bar
  // Where the parts of the figure come to rest. It is no larger than a tablet's screen, because a part that lies far
  // from the others makes the whole friend a speck wherever it plays.
  const engine::Bounds desk_;
  lib::TransitionManager transMgr_;

  Step step_ = Step::face;
  std::optional<HeadPose> combineStepPos_;  // where the child had the head on its body
  bool headIsPlaced_ = false;               // it stands there now
};

}  // namespace app
