#pragma once
// A joint of a level document, between the bodies of two sprites.

#include "engine/physics/physics.hpp"
#include "levels/nodes/node.hpp"

namespace levels {

class QMJoint {
 public:
  /// Joins two sprites where they stand now, and adds the joint to the lists of both. The result has no `engineJoint`
  /// when a sprite is null or has no body, when both are the same, or when the kind of joint is not supported.
  static std::shared_ptr<QMJoint> jointWithDictionary(const QMDictionary&, engine::DisplayObject* a,
                                                      engine::DisplayObject* b);

  /// Destroys the joint, as removing one of its sprites does too. No lookup finds it afterwards.
  void removeSelf();
  bool removed() const { return removed_; }

  std::string qmUniqueName;
  int qmTag = 0;
  std::string qmJointType = "distance";  // or "pivot", "piston", "pulley", "wheel", "weld", "friction"
  std::weak_ptr<engine::DisplayObject> qmSpriteA, qmSpriteB;
  engine::JointRef engineJoint;

 private:
  bool removed_ = false;
};
using QMJointRef = std::shared_ptr<QMJoint>;

}  // namespace levels
