#include "lib/touch/mtouch_dragger.hpp"

#include <algorithm>

#include "engine/run.hpp"
#include "lib/app.hpp"

namespace lib {
namespace {

std::shared_ptr<engine::Circle> newDot(engine::Point at) {
  auto dot = engine::run().stage->add<engine::Circle>(at.x, at.y, 50);
  dot->setAlpha(0.5);
  return dot;
}

}  // namespace

MDrag::~MDrag() {
  for (const auto& entry : dragged_) letGo(*entry);
}

void MDrag::addObject(engine::DisplayObject& object) {
  removeObject(object);
  object.data<MDragNotes>() = {.mdrag_id = ++lastId_};
  const auto entry = dragged_.emplace_back(std::make_shared<Dragged>(object.weak()));
  entry->listening = object.listen<engine::TouchEvent>([this, entry = std::weak_ptr(entry)](engine::TouchEvent& event) {
    const auto held = entry.lock();  // a listener may remove the object from the dragger
    return held && touch(*held, event);
  });
}

void MDrag::removeObject(const engine::DisplayObject& object) {
  const auto entry = std::ranges::find_if(dragged_, [&](auto& e) { return e->object.lock().get() == &object; });
  if (entry == dragged_.end()) return;
  letGo(**entry);
  dragged_.erase(entry);
}

std::vector<std::shared_ptr<engine::DisplayObject>> MDrag::getObjects() const {
  std::vector<std::shared_ptr<engine::DisplayObject>> objects;
  for (const auto& entry : dragged_)
    if (auto object = entry->object.lock(); object && !object->removed()) objects.push_back(std::move(object));
  return objects;
}

engine::Subscription MDrag::addListener(Callback<engine::TouchEvent&> listener) {
  return listeners_.listen<engine::TouchEvent>([listener](engine::TouchEvent& event) { listener(event); });
}

void MDrag::updateOffset(engine::Point offset) {
  offset_ = offset;
  app().log.debug("updateOffset");
}

bool MDrag::touch(Dragged& dragged, engine::TouchEvent& event) {
  using enum engine::TouchPhase;
  auto& touches = *engine::run().touches;
  const auto object = dragged.object.lock();
  forgetLostFingers(dragged);
  const auto finger = std::ranges::find(dragged.fingers, event.id, &Finger::id);
  if (event.phase == began) {
    touches.setFocus(*object, event.id);
    dragged.fingers.push_back({event.id, event.point(), debug_ ? newDot(event.point()) : nullptr});
  } else if (event.cancelsAll()) {
    letGo(dragged);
  } else if (finger == dragged.fingers.end()) {
    return false;
  } else if (event.phase == moved) {
    const engine::DisplayObject& space = *object->parent();
    const engine::Point step = space.toLocal(event.point()) - space.toLocal(std::exchange(finger->last, event.point()));
    object->translate(step.x, step.y);
    if (finger->dot) finger->dot->setPosition(event.point());
    if (debug_) app().log.debug("mtoucher debug:touch moved ");
  } else {
    touches.clearFocus(event.id);
    forgetLostFingers(dragged);
  }
  object->data<MDragNotes>().mtouchTimers = std::ssize(dragged.fingers);
  engine::TouchEvent told = event;
  if (event.phase == cancelled) told.phase = ended;
  listeners_.dispatch(told);
  return true;
}

void MDrag::letGo(Dragged& dragged) {
  const auto object = dragged.object.lock();
  for (const Finger& finger : dragged.fingers)
    if (object && engine::run().touches->focus(finger.id) == object.get()) engine::run().touches->clearFocus(finger.id);
  forgetLostFingers(dragged);
}

void MDrag::forgetLostFingers(Dragged& dragged) {
  const auto object = dragged.object.lock();
  std::erase_if(dragged.fingers, [&](const Finger& finger) {
    if (object && engine::run().touches->focus(finger.id) == object.get()) return false;
    if (finger.dot) finger.dot->remove();
    return true;
  });
}

}  // namespace lib
