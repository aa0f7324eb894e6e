#include "levels/tag_collisions.hpp"

#include "engine/run.hpp"
#include "levels/nodes/sprite.hpp"

namespace levels {
namespace {

std::optional<int> tagOfObject(const engine::DisplayObject& object) {
  const auto* node = object.findData<QMNode>();
  return node ? node->qmTag : std::nullopt;
}

TagCollision::Side sideOfContact(engine::DisplayObject& object, int element) {
  if (const auto* sprite = object.findData<QMSprite>())
    for (const QMFixture& fixture : sprite->qmFixtures)
      if (fixture.holds(element)) return {object, fixture.qmFixtureName, fixture.qmFixtureID};
  return {object, qmNode(object).qmUniqueName, 0};
}

}  // namespace

void TagCollisions::registerCallback(Moment moment, int tagA, int tagB, Callback callback) {
  callbacks_[{moment, tagA, tagB}] = std::move(callback);
  if (!contacts_.active())
    contacts_ = engine::run().physics->events.listen<engine::Contact>([this](auto& contact) { dispatch(contact); });
}

void TagCollisions::cancelCallback(Moment moment, int tagA, int tagB) { callbacks_.erase({moment, tagA, tagB}); }

void TagCollisions::clear() {
  callbacks_.clear();
  contacts_.cancel();
}

void TagCollisions::dispatch(const engine::Contact& contact) {
  using enum engine::Contact::Phase;
  const Moment moment = contact.phase == preSolve ? pre : contact.phase == postSolve ? post : beginOrEnd;
  const auto tag1 = tagOfObject(*contact.object1), tag2 = tagOfObject(*contact.object2);
  if (!tag1 || !tag2) return;
  const bool swapped = !callbacks_.contains({moment, *tag1, *tag2});
  const auto found = callbacks_.find({moment, swapped ? *tag2 : *tag1, swapped ? *tag1 : *tag2});
  if (found == callbacks_.end()) return;
  const auto first = sideOfContact(*contact.object1, contact.element1);
  const auto second = sideOfContact(*contact.object2, contact.element2);
  TagCollision collision{contact, swapped ? second : first, swapped ? first : second};
  const Callback callback = found->second;  // a copy, since the callback may cancel itself
  callback(collision);
}

}  // namespace levels
