#include "lib/touch/touch_manager.hpp"

#include <algorithm>
#include <vector>

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"

namespace lib {
namespace {

struct TouchBlockers {
  struct Entry {
    std::weak_ptr<engine::DisplayObject> object;
    engine::Subscription listening;
  };
  std::vector<Entry> entries;
};

struct TouchHandler {
  engine::ScopedSubscription listening;
};

struct GestureWatch {
  std::shared_ptr<GestureMgr> manager;
};

bool canBeTouched(const engine::DisplayObject& object) {
  for (const engine::DisplayObject* level = &object; level; level = level->parent())
    if (!level->takesTouches()) return false;
  return object.isDisplayed();
}

/// Tells whether `upper` is drawn over `lower`. That is false if one is an ancestor of the other.
bool liesAbove(const engine::DisplayObject& upper, const engine::DisplayObject& lower) {
  for (const engine::DisplayObject* a = &upper; a->parent(); a = a->parent())
    for (const engine::DisplayObject* b = &lower; b->parent(); b = b->parent())
      if (a->parent() == b->parent()) return a->parent()->indexOf(*a) > a->parent()->indexOf(*b);
  return false;
}

}  // namespace

engine::Subscription addTouchBlocker(engine::DisplayObject& object) {
  auto& entries = app().shared<TouchBlockers>().entries;
  std::erase_if(entries, [](auto& entry) { return !entry.listening.active(); });
  entries.push_back({object.weak(), object.listen<engine::TouchEvent>([](auto&) { return true; })});
  return entries.back().listening;
}

std::shared_ptr<engine::Rectangle> newTouchBlocker(engine::Group& parent) {
  const ScreenBox& screen = app().screen;
  engine::Bounds box;
  for (const double x : {screen.l, screen.r})
    for (const double y : {screen.t, screen.b}) box.add(parent.toLocal({x, y}));
  auto blocker = newTouchArea(parent, box);
  blocker->name = "blocker";
  addTouchBlocker(*blocker);
  return blocker;
}

ScreenCover::ScreenCover() : blocker_(newTouchBlocker(*engine::run().stage)) { blocker_->name = "screen_cover"; }

void setTouchHandler(engine::DisplayObject& object, std::function<bool(engine::TouchEvent&)> handler) {
  object.data<TouchHandler>().listening =
      handler ? object.listen<engine::TouchEvent>(std::move(handler)) : engine::Subscription();
}

std::function<bool(engine::TouchEvent&)> createFunctionListener(
    std::function<bool(engine::TouchEvent&)> listener, std::function<bool(const engine::DisplayObject&)> check) {
  return [listener = std::move(listener), check = std::move(check)](engine::TouchEvent& event) {
    auto& touches = *engine::run().touches;
    if (event.phase == engine::TouchPhase::began) touches.setFocus(*event.target, event.id);
    auto held = touches.getActiveTouches(check);
    if (event.endsTouch()) std::erase(held, event.id);
    return held.size() < 2 && listener(event);
  };
}

engine::Subscription TouchManager::route(engine::DisplayObject& object,
                                         std::function<bool(engine::TouchEvent&)> listener) {
  return object.listen<engine::TouchEvent>([&object, listener = std::move(listener)](engine::TouchEvent& event) {
    if (isFocused(event) && isBlocked(object, event.point())) event.phase = engine::TouchPhase::cancelled;
    const auto* watching = object.findData<GestureWatch>();
    const auto watcher = watching ? watching->manager : nullptr;
    if (!watcher) return listener(event);
    watcher->touch(event);
    if (!(event.endsTouch() ? watcher->shouldDelayEndedTouches : watcher->shouldDelayBeganTouches)) listener(event);
    return true;
  });
}

void TouchManager::registerGestureMgr(engine::DisplayObject& view, std::shared_ptr<GestureMgr> manager) {
  view.data<GestureWatch>().manager = std::move(manager);
}

void TouchManager::cleanUp() {
  engine::run().touches->clearAllFocus();
  allChildren(*engine::run().stage, [](engine::DisplayObject& object) {
    if (engine::Events* events = object.events()) events->clear<engine::TouchEvent>();
  });
}

bool TouchManager::isFocused(const engine::TouchEvent& event) {
  return event.target && engine::run().touches->focus(event.id) == event.target;
}

bool TouchManager::isBlocked(const engine::DisplayObject& object, engine::Point point) {
  return std::ranges::any_of(app().shared<TouchBlockers>().entries, [&](auto& entry) {
    const auto blocker = entry.object.lock();
    return blocker && entry.listening.active() && canBeTouched(*blocker) && blocker->hit(point) &&
           liesAbove(*blocker, object);
  });
}

void Grip::take(engine::DisplayObject& holder, const engine::TouchEvent& event) {
  id_ = event.id;
  holder_ = &holder;
  last_ = event.point();
  engine::run().touches->setFocus(holder, id_);
}

bool Grip::follows(const engine::TouchEvent& event) {
  if (!holder_ || (event.id != id_ && !event.cancelsAll())) return false;
  if (event.endsTouch()) release();
  return true;
}

engine::Point Grip::step(const engine::TouchEvent& event, const engine::DisplayObject& space) {
  return space.toLocal(event.point()) - space.toLocal(std::exchange(last_, event.point()));
}

void Grip::release() {
  auto& touches = *engine::run().touches;
  if (touches.focus(id_) == holder_) touches.clearFocus(id_);  // another object may have taken the focus since
  id_ = 0;
  holder_ = nullptr;
}

}  // namespace lib
