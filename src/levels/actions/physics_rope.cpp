#include "levels/actions/physics_rope.hpp"

#include <cmath>
#include <numeric>

#include "engine/run.hpp"
#include "levels/nodes/sprite.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/math/geometry.hpp"

namespace levels {

using engine::DisplayObject;
using engine::Point;

PhysicsRope::PhysicsRope(DisplayObject& start, const Objects& ends, const Texture& texture, const Options& options)
    : texture_(texture), options_(options) {
  Point from = start.position();
  for (const auto& end : ends) {
    layStretch(start, from, end->position());
    from = end->position();
  }
  createBridgeJoints(start, *ends.back());
}

PhysicsRope::~PhysicsRope() {
  for (const auto& joint : joints_) joint->remove();
}

void PhysicsRope::layStretch(DisplayObject& start, Point from, Point to) {
  const double whole = lib::distance(from, to);
  for (int i = 0, count = 1; whole > 0 && i < count; ++i) {
    const auto segment = newSegment(start);
    const double width = segment->width() * std::abs(segment->xScale());
    count = int(std::ceil(whole / width));
    const double length = whole / count, scale = length / width;
    start.parent()->insertBelow(segments.empty() ? start : *segments.back(), segment);
    segment->setPosition(from + (to - from) * ((i + 0.5) / count));
    segment->setRotation(lib::angleOf(from, to));
    segment->scale(scale, scale);
    addBody(*segment, length, scale);
    constexpr double overlap = 8;  // hides the gaps when the rope bends
    segment->scale((length + overlap) / length, 1);
    segments.push_back(segment);
    lengths_.push_back(length);
  }
}

ObjectRef PhysicsRope::newSegment(DisplayObject& start) const {
  if (const auto* path = std::get_if<std::string>(&texture_))
    return lib::app().images->newImageRect(*start.parent(), *path);
  const QMSprite& model = qmSprite(*std::get<ObjectRef>(texture_));
  return QMSprite::spriteWithDictionary(model.spriteInfo, model.settings);
}

void PhysicsRope::addBody(DisplayObject& segment, double length, double scale) const {
  auto& physics = *engine::run().physics;
  if (std::holds_alternative<ObjectRef>(texture_)) {
    qmSprite(segment).createPhysicObjectForSprite();
    segment.setVisible(true);
    if (const auto body = physics.body(segment)) {
      body->setKind(engine::BodyKind::dynamic);
      body->setSensor(false);
    }
    return;
  }
  const double x = length / 2, y = segment.height() * scale / 2;
  physics.addBody(segment, engine::BodyKind::dynamic,
                  {{.density = options_.density,
                    .friction = options_.friction,
                    .bounce = options_.bounce,
                    .filter = {.group = options_.groupIndex},
                    .shape = {{-x, -y}, {x, -y}, {x, y}, {-x, y}}}});
}

void PhysicsRope::createBridgeJoints(DisplayObject& start, DisplayObject& end) {
  auto& physics = *engine::run().physics;
  const auto add = [this](const engine::JointRef& joint) -> engine::Joint& { return *joints_.emplace_back(joint); };
  double toStart = 0, toEnd = std::accumulate(lengths_.begin(), lengths_.end(), 0.0);
  for (size_t i = 0; i < segments.size(); ++i) {
    DisplayObject &segment = *segments[i], &before = i > 0 ? *segments[i - 1] : start;
    const Point half{lengths_[i] / 2, 0}, turned = lib::rotateAboutPoint(half, {}, segment.rotation());
    add(physics.rope(start, segment, {}, Point{} - half)).setMaxLength(toStart);
    add(physics.rope(end, segment, {}, half)).setMaxLength(toEnd);
    add(physics.pivot(before, segment, segment.position() - turned)).setLimitsEnabled(true);
    if (i + 1 == segments.size()) add(physics.pivot(segment, end, segment.position() + turned));
    toStart += lengths_[i];
    toEnd -= lengths_[i];
  }
}

}  // namespace levels
