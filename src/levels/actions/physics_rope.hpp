#pragma once
// A rope of bodies, hung between level objects.
//
//   PhysicsRope rope(*branch, {basket}, "assets/images/ropes/twine.png", {});
//
// Neighbouring segments are joined by pivots, and each is also tied to both ends, so that a heavy load does not stretch
// the rope. It runs past the objects between the first and the last without being tied to them. Without the rope its
// segments stay, as free bodies.

#include <variant>

#include "engine/physics/physics.hpp"
#include "levels/nodes/node.hpp"

namespace levels {

class PhysicsRope {
 public:
  struct Options {
    double density = 5, bounce = 0, friction = 0.2;
    int groupIndex = -10;  // see `engine::BodyFilter::group`
  };
  /// What each segment looks like: a picture of the assets, or a level sprite, which is copied with its body and its
  /// material.
  using Texture = std::variant<std::string, ObjectRef>;

  /// The start and all ends stand in one group, and there is at least one end.
  PhysicsRope(engine::DisplayObject& start, const Objects& ends, const Texture&, const Options&);
  PhysicsRope(const PhysicsRope&) = delete;
  ~PhysicsRope();

  /// The segments from the start to the end, without those two.
  Objects segments;

 private:
  /// Lays equal segments along the straight line between two points, none of them longer than the picture.
  void layStretch(engine::DisplayObject& start, engine::Point from, engine::Point to);
  ObjectRef newSegment(engine::DisplayObject& start) const;
  void addBody(engine::DisplayObject& segment, double length, double scale) const;
  void createBridgeJoints(engine::DisplayObject& start, engine::DisplayObject& end);

  const Texture texture_;
  const Options options_;
  std::vector<double> lengths_;  // of the segments
  std::vector<engine::JointRef> joints_;
};

}  // namespace levels
