#include "levels/nodes/path_node.hpp"

#include <algorithm>

#include "levels/nodes/announce.hpp"

namespace levels {

using engine::Point;

QMPathNode::QMPathNode(std::vector<Point> points, engine::DisplayObject& object, PathOptions options)
    : PathOptions(options), engineSprite(object.weak()), points_(std::move(points)) {
  if (!points_.empty()) position_ = points_.front();
  frames_ = engine::run().events.listen<engine::FrameEvent>([this](auto& frame) { step(frame.time); });
}

void QMPathNode::setStartAtEndPoint(bool atEnd) {
  if (atEnd && !startAtEndPoint_) std::ranges::reverse(points_);
  startAtEndPoint_ = atEnd;
}

void QMPathNode::placeOnFirstPoint() {
  if (const auto object = engineSprite.lock(); object && !points_.empty()) object->setPosition(points_.front());
}

void QMPathNode::restart() {
  current_ = 0;
  elapsed_ = 0;
}

void QMPathNode::step(double now) {
  const double passed = now - std::exchange(time_, now).value_or(now);
  const auto object = engineSprite.lock();
  if (paused || !object || object->removed() || points_.size() < 2 || duration <= 0) return;
  const auto self = shared_from_this();  // a listener may remove the object, which owns this node
  if (current_ + 1 < std::ssize(points_))
    travel(*object, passed);
  else
    arrive(*object, passed);
}

void QMPathNode::travel(engine::DisplayObject& object, double milliseconds) {
  const Point start = points_[current_], end = points_[current_ + 1];
  const double share = std::min(1.0, elapsed_ * double(points_.size() - 1) / duration);
  moveTo(object, start + (end - start) * share);
  face(object, start, end);
  elapsed_ += milliseconds;
  if (std::hypot(end.x - position_.x, end.y - position_.y) >= 0.001) return;
  elapsed_ = milliseconds;
  ++current_;
  announce(PathPointChanged{object});
}

void QMPathNode::arrive(engine::DisplayObject& object, double milliseconds) {
  moveTo(object, points_.back());
  face(object, points_[points_.size() - 2], points_.back());
  if (isCyclic) {
    if (!restartOtherEnd) std::ranges::reverse(points_);
    object.setScale(flipX ? -object.xScale() : object.xScale(), flipY ? -object.yScale() : object.yScale());
    current_ = 0;
    elapsed_ = milliseconds;
    if (!announce(PathPointChanged{object})) return;
  }
  announce(PathEnded{object});
  if (!isCyclic) paused = true;
}

void QMPathNode::moveTo(engine::DisplayObject& object, Point onPath) {
  object.setPosition(object.position() + (onPath - position_));
  position_ = onPath;
}

void QMPathNode::face(engine::DisplayObject& object, Point from, Point to) const {
  if (axisOrientation == PathOrientation::none || from == to) return;
  // On an exactly vertical segment this faces backwards. Existing levels count on it.
  const double slope = engine::toDegrees(std::atan((from.y - to.y) / (from.x - to.x)));
  const double direction = to.x < from.x ? slope + 90 : slope - 90;
  object.setRotation(axisOrientation == PathOrientation::x ? direction + 90 : direction);
}

}  // namespace levels
