#pragma once
// Moves an object along a list of points, taking the same time for every segment. The object is moved by as much as the
// position on the path changes, so it keeps whatever offset it has from the path.
//
//   auto path = std::make_shared<QMPathNode>(points, *bee);
//   path->duration = 4000;
//   path->paused = false;
//
// Both events go to the listeners of the run first, and then to those of the object.

#include <memory>
#include <optional>
#include <vector>

#include "engine/display/object.hpp"

namespace levels {

/// The object has reached a point, and the next segment begins.
struct PathPointChanged {
  engine::DisplayObject& object;
};

/// The object stands on the last point.
struct PathEnded {
  engine::DisplayObject& object;
};

/// The axis of the object that is turned to point along the path.
enum class PathOrientation { none, x, y };

struct PathOptions {
  double duration = 200;              // the ms that the whole path takes; with 0 or less the object stays
  bool isCyclic = false;              // at the end it travels back
  bool restartOtherEnd = false;       // a cyclic path jumps to its start instead
  bool flipX = false, flipY = false;  // a cyclic path mirrors the object at each end
  PathOrientation axisOrientation = PathOrientation::none;
};

class QMPathNode : public PathOptions, public std::enable_shared_from_this<QMPathNode> {
 public:
  /// The points are in the coordinates of the object's parent. With fewer than two the object stays.
  QMPathNode(std::vector<engine::Point> points, engine::DisplayObject&, PathOptions = {});

  /// A path begins paused, and pauses at its end unless it is cyclic.
  bool paused = true;
  /// The object that is moved. It may be replaced at any time.
  std::weak_ptr<engine::DisplayObject> engineSprite;

  /// Switching this on reverses the points; switching it off does not reverse them back. The next step moves the object
  /// by the distance between the path's ends.
  void setStartAtEndPoint(bool);
  bool startAtEndPoint() const { return startAtEndPoint_; }
  /// Puts the object on the point at which travel begins.
  void placeOnFirstPoint();
  /// Makes the next step jump back to the start. A paused path stays paused.
  void restart();
  /// Returns the number of the point at which the current segment starts, counted from 1.
  int currentPoint() const { return current_ + 1; }

 private:
  void step(double now);
  void travel(engine::DisplayObject&, double milliseconds);
  void arrive(engine::DisplayObject&, double milliseconds);
  void moveTo(engine::DisplayObject&, engine::Point onPath);
  void face(engine::DisplayObject&, engine::Point from, engine::Point to) const;

  std::vector<engine::Point> points_;
  engine::Point position_;  // on the path, at the last step
  int current_ = 0;
  double elapsed_ = 0;          // ms on the current segment
  std::optional<double> time_;  // of the last frame
  bool startAtEndPoint_ = false;
  engine::ScopedSubscription frames_;
};

}  // namespace levels
