#pragma once
// Lets a figure walk to and fro. At an edge it turns round, unless somebody listens to `EnterEdge`.
//
//   auto& walk = Component::add<LeftRightMotion>(*duck, {.context = this,
//                                                        .isArrivedRightEdge = [=] { return duck->x() > 1400; },
//                                                        .isArrivedLeftEdge = [=] { return duck->x() < 100; }});
//   walk.move(4, 1);
//   duck->listen<LeftRightMotion::Moving>([](auto& moving) { ... });

#include <functional>
#include <optional>

#include "lib/context.hpp"
#include "lib/touch/component.hpp"

namespace app {

/// A direction is 1 for the right and -1 for the left, and so is an edge. Speeds are in units a sixtieth of a second.
class LeftRightMotion : public lib::Component {
 public:
  static constexpr std::string_view name = "left_right_motion";
  struct Options {
    lib::Context* context = nullptr;  // the object stands still while it is paused; it must outlive the object
    int objectDir = 1;                // the way that the picture looks when it is not mirrored
    /// These tell whether the object has arrived at an edge. Without one it never does.
    std::function<bool()> isArrivedRightEdge = {}, isArrivedLeftEdge = {};
    /// Tells on which side of the object a point of the screen lies. Without one, the object's origin decides.
    std::function<int(engine::Point)> whichDir = {};
  };
  // What the object dispatches.
  /// Also comes when the object turns back to an edge that it has not left yet.
  struct EnterEdge {
    int edge;
  };
  struct LeaveEdge {
    int edge;
  };
  /// Comes with every step. `isNearEdge` lasts from the arrival at an edge until the object has left it.
  struct Moving {
    bool isNearEdge;
  };

  LeftRightMotion(engine::DisplayObject& target, Options);

  void move(double speed, int dir);
  void noMove() { speed_ = 0; }
  double getMoveSpeed() const { return speed_; }
  void setMoveSpeed(double speed) { speed_ = speed; }
  int getMoveDir() const { return dir_; }

  /// Turns the object round in 200 ms, in which it does not move. Without a direction it turns to the other side. Does
  /// nothing during another turn.
  void turnDir(std::optional<int> dir = {});
  void turnDirToScreenPosition(engine::Point content) { turnDir(options_.whichDir(content)); }
  void turnDirToObject(const engine::DisplayObject& other) { turnDirToScreenPosition(other.toContent({})); }

  bool isNearEdge() const { return nearEdge_ != 0; }
  /// Returns the edge that the object is near, or 0.
  int nearWhichEdge() const { return nearEdge_; }

  void enable() override;
  void disable() override;
  bool touch(engine::TouchEvent&) override { return false; }

 private:
  bool arrivedAt(int edge) const;
  void step(double length);

  Options options_;
  double speed_ = 0;
  int dir_ = 1, nearEdge_ = 0;
  bool heldAtEdge_ = false;  // it has reached an edge and has not turned since
  engine::TweenRef turn_;
};

}  // namespace app
