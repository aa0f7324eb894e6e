#include "levels/nodes/joint.hpp"

#include "engine/run.hpp"
#include "levels/nodes/sprite.hpp"

namespace levels {
namespace {

/// Has one function for each kind of joint. They return null when the physics refuses the joint.
struct JointMaker {
  const QMDictionary& info;
  engine::DisplayObject &a, &b;
  engine::Physics& physics = *engine::run().physics;

  double number(const char* key) const { return info.floatForKey(key); }

  /// Returns an anchor in the coordinates of the sprite's parent. It is scaled with the sprite, but not turned with it.
  engine::Point anchor(engine::DisplayObject& sprite, const char* key) const {
    if (info.boolForKey("CenterOfMass")) return sprite.position();
    const engine::Point own = info.pointForKey(key), scale = qmSprite(sprite).qmScale;
    return sprite.position() + engine::Point{own.x * scale.x, own.y * scale.y};
  }
  engine::Point onA() const { return anchor(a, "AnchorA"); }
  engine::Point onB() const { return anchor(b, "AnchorB"); }

  engine::JointRef withSpring(engine::JointRef joint) const {
    if (!joint) return nullptr;
    joint->setSpring(number("Frequency"), number("Damping"));
    return joint;
  }

  /// Documents count a motor's speed the other way round.
  void setMotor(engine::Joint& joint, const char* strengthKey, double factor = 1) const {
    joint.setMotorEnabled(info.boolForKey("EnableMotor"));
    joint.setMotorSpeed(-number("MotorSpeed") * factor);
    joint.setMotorStrength(number(strengthKey) * factor);
  }

  engine::JointRef distance() const { return withSpring(physics.distance(a, b, onA(), onB())); }
  engine::JointRef weld() const { return withSpring(physics.weld(a, b, onA())); }

  engine::JointRef pivot() const {
    const auto joint = physics.pivot(a, b, onA());
    if (!joint) return nullptr;
    setMotor(*joint, "MaxTorque");
    joint->setLimitsEnabled(info.boolForKey("EnableLimit"));
    joint->setLimits(number("LowerAngle"), number("UpperAngle"));
    return joint;
  }

  engine::JointRef piston() const {
    const auto joint = physics.piston(a, b, onA(), info.pointForKey("Axis"));
    if (!joint) return nullptr;
    setMotor(*joint, "MaxMotorForce");
    joint->setLimitsEnabled(info.boolForKey("EnableLimit"));
    joint->setLimits(number("LowerTranslation") / 2, number("UpperTranslation") / 2);
    return joint;
  }

  engine::JointRef pulley() const {
    return physics.pulley(a, b, a.position() + info.pointForKey("GroundAnchorRelativeA"),
                          b.position() + info.pointForKey("GroundAnchorRelativeB"), onA(), onB(), number("Ratio"));
  }

  engine::JointRef wheel() const {
    const engine::Point axis = info.pointForKey("Axis");
    const auto joint =
        withSpring(physics.wheel(a, b, onA(), {a.width() * a.xScale() * axis.x, a.height() * a.yScale() * axis.y}));
    if (!joint) return nullptr;
    setMotor(*joint, "MaxTorque", 10000);
    if (!info.boolForKey("EnableMotor")) joint->setMotorSpeed(0);
    return joint;
  }

  engine::JointRef friction() const {
    const auto joint = physics.friction(a, b, onA());
    if (!joint) return nullptr;
    joint->setMaxForce(number("MaxForce"));
    joint->setMaxTorque(number("MaxTorque"));
    return joint;
  }
};

struct JointKind {
  int type;
  const char* name;
  engine::JointRef (JointMaker::*make)() const;
};
constexpr JointKind jointKinds[] = {
    {0, "distance", &JointMaker::distance}, {1, "pivot", &JointMaker::pivot}, {2, "piston", &JointMaker::piston},
    {3, "pulley", &JointMaker::pulley},     {5, "wheel", &JointMaker::wheel}, {6, "weld", &JointMaker::weld},
    {8, "friction", &JointMaker::friction},
};
constexpr int gearJointType = 4;

}  // namespace

QMJointRef QMJoint::jointWithDictionary(const QMDictionary& info, engine::DisplayObject* a, engine::DisplayObject* b) {
  const auto joint = std::make_shared<QMJoint>();
  joint->qmUniqueName = info.stringForKey("UniqueName");
  joint->qmTag = info.intForKey("Tag");
  if (!a || !b) return joint;
  if (a == b) {
    console("ERROR: ObjectA equal ObjectB in joint creation - Box2D will assert.");
    return joint;
  }
  joint->qmSpriteA = a->weak();
  joint->qmSpriteB = b->weak();
  const int type = info.intForKey("Type");
  const auto kind = std::ranges::find(jointKinds, type, &JointKind::type);
  if (kind == std::end(jointKinds)) {
    console(type == gearJointType ? "Gear joints are not supported."
                                  : "Unknown joint type " + std::to_string(type) + " in Quillmap file.");
    return joint;
  }
  joint->qmJointType = kind->name;
  joint->engineJoint = (JointMaker{info, *a, *b}.*kind->make)();
  if (joint->engineJoint)
    for (auto* sprite : {a, b}) qmSprite(*sprite).attach(joint);
  return joint;
}

void QMJoint::removeSelf() {
  removed_ = true;
  if (engineJoint) std::exchange(engineJoint, nullptr)->remove();
}

}  // namespace levels
