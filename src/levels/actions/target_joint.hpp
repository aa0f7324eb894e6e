#pragma once
// The joint by which an action moves, turns or holds its target. A level object has one at a time: the next action that
// wants one takes it away, and so does `LevelActionContext::clearTargetJoint`.

#include "levels/triggers/context.hpp"

namespace levels {

/// Removes its joint with itself.
struct HeldJoint {
  explicit HeldJoint(engine::JointRef joint) : joint(std::move(joint)) {}
  HeldJoint(const HeldJoint&) = delete;
  ~HeldJoint() { joint->remove(); }

  const engine::JointRef joint;
  engine::ScopedSubscription frames = {};  // calls the action while the joint holds
};

/// The base of actions that hold their target with a joint.
class JointAction : public Action {
 public:
  using Action::Action;

 protected:
  /// Takes the place of the target's present joint and lets it move: the body becomes dynamic. Returns false when the
  /// joint is null, because a body is missing, and then only writes a line to the log.
  bool hold(const engine::JointRef&);
  /// Makes the held joint's motor turn or push.
  void drive(double speed, double strength);
  /// Calls back in every frame for as long as the joint holds, with the ms since the frame before.
  void watch(std::function<void(double milliseconds)>);

  /// Stops the target where it is, 1 ms later, and completes the action.
  void arrive();
  /// Writes that an object or a body is missing, with the names that help to find the mistake.
  void complain(const std::string& missing) const;
  engine::BodyRef body() const;
  // These return a property that no member has taken, or nothing when it is absent.
  std::optional<bool> flagOf(const char* key) const;
  std::optional<double> numberOf(const char* key) const;

  /// The joint that this action made last. It may be null, or removed by now.
  engine::JointRef joint_;
};

}  // namespace levels
