#pragma once
// Solid bodies for display objects.
//
//   physics.start();
//   auto ball = physics.addBody(*picture, BodyKind::dynamic, {{.bounce = 0.6, .radius = 40}});
//   ball->setVelocity({0, -500});
//   picture->listen<Collision>([](Collision& c) { ... });
//
// A body lives in the coordinates of its object's parent: moving that group moves the picture only. Its place and
// rotation are the object's: writing them moves the body. It goes with its object, its joints with it. Speeds are in
// units and degrees a second. What the solver could not bear (no area, an axis of length 0) makes no body and no joint.

#include <memory>
#include <string>
#include <vector>

#include "engine/display/object.hpp"

class b2Body;
class b2Joint;
struct b2JointDef;

namespace engine {

enum class BodyKind { fixed, kinematic, dynamic };

/// Two elements meet when each one's mask has the other's category. An equal negative group never meets.
struct BodyFilter {
  int category = 1, mask = 0xffff, group = 0;
};

struct BodyElement {
  double density = 1, friction = 0.3, bounce = 0.2;
  bool sensor = false;  // feels contacts, stops nothing
  BodyFilter filter = {};
  /// Two points are a line, more stand for their convex hull, in the object's coordinates and at its scale.
  std::vector<Point> shape = {};
  /// Without a shape a circle about the origin; without both the object's box.
  double radius = 0;
};

/// Told to an object once for each pair of elements, after the step.
struct Collision {
  enum class Phase { began, ended } phase;
  DisplayObject& other;
  int selfElement = 0, otherElement = 0;  // positions in the lists from which the bodies were made, counted from 1
};

/// Told to the listeners of `Physics::events` for each pair of elements, after the step and in the order in which it
/// happened. While two solid elements touch and are awake, every step reports `preSolve` and then `postSolve`.
struct Contact {
  enum class Phase { began, preSolve, postSolve, ended } phase;
  std::shared_ptr<DisplayObject> object1, object2;
  int element1 = 0, element2 = 0;  // counted from 1, as in `Collision`
  double impulse = 0;              // for `postSolve`: how hard the two were pushed apart, in newton seconds
};

/// Of a removed body all calls do nothing.
class Body {
 public:
  void setKind(BodyKind);
  void setVelocity(Point);
  Point velocity() const;
  void setAngularVelocity(double);
  double angularVelocity() const;
  void setLinearDamping(double);
  void setAngularDamping(double);
  void setGravityScale(double);
  void setFixedRotation(bool);
  void setBullet(bool);
  void setSleepingAllowed(bool);
  void setSensor(bool);
  /// Density times square metres. Only a dynamic body has a mass; if its elements give it none, it is 1.
  double mass() const;
  /// As of the last step.
  Point massCentre() const;

 private:
  friend class Physics;
  /// Catches up with what depends on the mass, after the solver has worked that out anew.
  void massChanged();

  std::shared_ptr<DisplayObject> object_;
  b2Body* body_ = nullptr;
  double metre_ = 0;  // in units
  Point place_;       // last told to the object
  double rotation_ = 0;
};
using BodyRef = std::shared_ptr<Body>;

/// Of a joint that went with a body all calls do nothing.
class Joint {
 public:
  /// By name: "isMotorEnabled", "motorSpeed", "maxMotorTorque", "maxMotorForce", "motorTorque", "isLimitEnabled",
  /// "frequency", "dampingRatio", "springFrequency", "springDampingRatio", "maxForce", "maxTorque", "maxLength". What a
  /// joint does not know it ignores.
  void set(const std::string& name, double value);
  /// Degrees of a pivot, units of a piston.
  void setLimits(double low, double high);
  /// Where a touch joint pulls to.
  void setTarget(Point);
  void remove();
  bool removed() const { return !joint_; }

 private:
  friend class Body;
  friend class Physics;
  void spring();
  b2Joint* joint_ = nullptr;
  double metre_ = 0;  // in units
  double frequency_ = 0, damping_ = 0;
};
using JointRef = std::shared_ptr<Joint>;

class Physics {
 public:
  Physics();
  ~Physics();

  /// Gravity is in m/s². Does nothing when the world runs already.
  void start(Point gravity = {0, 11}, double unitsPerMetre = 128);
  /// Bodies go, their objects stay.
  void stop();
  bool running() const { return world_ != nullptr; }
  /// Freezes the world until it is resumed or stopped. The time in between is not made up for.
  void setPaused(bool paused) { paused_ = paused; }
  /// In m/s². Wakes all bodies.
  void setGravity(Point);

  /// `Contact` events of the whole world. They are only gathered while somebody listens.
  Events events;

  /// Without elements the object's box. Takes the place of an older body. Nothing when the world does not run.
  BodyRef addBody(DisplayObject&, BodyKind, const std::vector<BodyElement>& = {});
  void removeBody(DisplayObject&);
  BodyRef body(const DisplayObject&) const;

  // Joints, at points in the bodies' coordinates. Nothing when a body is missing or both are the same.
  JointRef distance(DisplayObject& a, DisplayObject& b, Point onA, Point onB);
  JointRef pivot(DisplayObject& a, DisplayObject& b, Point);
  JointRef piston(DisplayObject& a, DisplayObject& b, Point, Point axis);
  JointRef wheel(DisplayObject& a, DisplayObject& b, Point, Point axis);
  JointRef pulley(DisplayObject& a, DisplayObject& b, Point groundA, Point groundB, Point onA, Point onB, double ratio);
  JointRef weld(DisplayObject& a, DisplayObject& b, Point);
  JointRef friction(DisplayObject& a, DisplayObject& b, Point);
  /// Points in each object's own coordinates.
  JointRef rope(DisplayObject& a, DisplayObject& b, Point ownA, Point ownB);
  JointRef touch(DisplayObject&, Point);

  /// Objects whose bodies' boxes overlap.
  std::vector<std::shared_ptr<DisplayObject>> query(const Bounds&);
  /// Every object hit, once for each element, in no order.
  std::vector<std::shared_ptr<DisplayObject>> rayCast(Point from, Point to);

  /// Once a frame; the world goes on in steps of a 60th of a second.
  void step(double now);
  int count() const { return static_cast<int>(bodies_.size()); }

 private:
  struct World;
  JointRef add(b2JointDef&);
  /// The bodies of two objects that can be joined.
  bool pair(DisplayObject& a, DisplayObject& b, b2JointDef&);
  /// Bodies follow what was written to their objects, and go with those that are gone.
  void readObjects();
  /// Returns the object's body after it has followed the object, or null.
  b2Body* currentBody(DisplayObject&);
  void follow(Body&);
  void tellContacts();
  void writeObjects();
  void destroy(Body&);

  std::unique_ptr<World> world_;
  std::vector<BodyRef> bodies_;
  std::vector<JointRef> joints_;
  double metre_ = 0;  // in units
  double now_ = 0, owed_ = 0;
  bool paused_ = false;
};

}  // namespace engine
