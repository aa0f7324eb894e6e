#include "engine/touch/touch.hpp"

#include <algorithm>

#include "engine/display/object.hpp"
#include "engine/run.hpp"

namespace engine {
namespace {

/// Lists what has a touch listener under the point, the topmost first; answers whether anything is there at all.
bool listUnderFinger(DisplayObject& object, Point p, std::vector<std::shared_ptr<DisplayObject>>& under) {
  const bool open = (object.visible() && object.alpha() > 0) || object.hitTestable();
  if (!open || !object.contentBounds().contains(p)) return false;
  bool hit = false;
  if (auto* group = dynamic_cast<Group*>(&object)) {
    if (dynamic_cast<Container*>(group) && !group->DisplayObject::hit(p)) return false;  // outside of its box
    for (int i = group->count() - 1; i >= 0; --i) hit |= listUnderFinger(group->child(i), p, under);
  } else {
    hit = object.hit(p);
  }
  if (hit && object.has<TouchEvent>()) under.push_back(object.ref());
  return hit;
}

}  // namespace

Touches::Finger* Touches::find(TouchId id) {
  for (auto& finger : fingers_)
    if (finger.id == id) return &finger;
  return nullptr;
}

void Touches::setFocus(DisplayObject& object, TouchId id) {
  if (Finger* finger = find(id)) finger->focus = object.weak();
}

void Touches::clearFocus(TouchId id) {
  if (Finger* finger = find(id)) finger->focus.reset();
}

void Touches::clearAllFocus() {
  for (auto& finger : fingers_) finger.focus.reset();
}

DisplayObject* Touches::focus(TouchId id) const {
  const Finger* finger = const_cast<Touches*>(this)->find(id);
  const auto object = finger ? finger->focus.lock() : nullptr;
  return object && !object->removed() ? object.get() : nullptr;
}

void Touches::takeAway(const DisplayObject* holder) {
  for (const Finger& finger : std::vector(fingers_)) {  // listeners may change the focus
    const DisplayObject* held = focus(finger.id);
    if (!held || finger.ending || (holder && held != holder)) continue;
    TouchEvent event{TouchPhase::cancelled, finger.id,      finger.last.x, finger.last.y,
                     finger.start.x,        finger.start.y, run().now};
    deliver(event);
    clearFocus(finger.id);
  }
}

bool Touches::isDown(TouchId id) const { return const_cast<Touches*>(this)->find(id) != nullptr; }

void Touches::finger(std::int64_t device, TouchPhase phase, Point content) {
  const auto last = std::find_if(news_.rbegin(), news_.rend(), [&](auto& n) { return n.device == device; });
  if (phase == TouchPhase::moved && last != news_.rend() && last->phase == TouchPhase::moved)
    last->at = content;
  else
    news_.push_back({device, phase, content});
}

void Touches::join(std::int64_t device, std::int64_t leader, Point content) {
  news_.push_back({device, TouchPhase::began, content, leader});
}

void Touches::step() {
  for (size_t i = 0; i < news_.size(); ++i) hear(News(news_[i]));  // a listener may add some
  news_.clear();
}

Touches::Finger* Touches::findDown(std::int64_t device) {
  for (auto& finger : fingers_)
    if (finger.device == device && !finger.ending) return &finger;
  return nullptr;
}

void Touches::hear(const News& news) {
  Finger* finger = findDown(news.device);
  if (news.phase == TouchPhase::began) {
    if (finger) hear({news.device, TouchPhase::cancelled, finger->last});  // its end was lost
    finger = &fingers_.emplace_back(Finger{news.device, ++lastId_, news.at, news.at, {}});
    finger->joined = news.leader.has_value();
    if (const Finger* leader = news.leader ? findDown(*news.leader) : nullptr) finger->focus = leader->focus;
  }
  if (!finger) return;
  finger->last = news.at;
  finger->ending = news.phase == TouchPhase::ended || news.phase == TouchPhase::cancelled;
  const bool ending = finger->ending;
  const TouchId id = finger->id;
  TouchEvent event{news.phase, id, news.at.x, news.at.y, finger->start.x, finger->start.y, run().now};
  if (!finger->joined || focus(id)) deliver(event);
  if (ending) std::erase_if(fingers_, [&](auto& f) { return f.id == id; });
}

void Touches::deliver(TouchEvent& event) {
  if (DisplayObject* holder = focus(event.id)) {
    const auto kept = holder->ref();
    event.target = holder;
    if (Events* events = holder->events()) events->offer(event);
    return;
  }
  Objects under = std::move(under_);  // a listener may make up events of its own meanwhile
  under.clear();
  listUnderFinger(*run().stage, {event.x, event.y}, under);
  bool taken = false;
  for (size_t i = 0; i < under.size() && !taken; ++i) {
    event.target = under[i].get();
    if (!under[i]->removed()) taken = under[i]->events()->offer(event);
  }
  under.clear();
  under_ = std::move(under);
  if (taken) return;
  event.target = nullptr;
  run().events.offer(event);
}

void Touches::cancelAll() {
  news_.clear();
  while (true) {
    const auto living = std::find_if(fingers_.begin(), fingers_.end(), [](auto& f) { return !f.ending; });
    if (living == fingers_.end()) return;
    hear({living->device, TouchPhase::cancelled, living->last});
  }
}

}  // namespace engine
