/*
 * Starts tweens on the engine's shared tween service and records each with the address of its
 * object. The address serves to find an object's tweens again; the pause flag makes a repeated
 * pauseAll() or resumeAll() do nothing.
 */
#include "lib/time/transition_manager.hpp"

#include <algorithm>

#include "engine/run.hpp"

namespace lib {

engine::TweenRef TransitionManager::to(engine::DisplayObject& object, engine::TweenOptions options) {
  return add(object, engine::run().tweens->to(object, std::move(options)));
}

engine::TweenRef TransitionManager::from(engine::DisplayObject& object, engine::TweenOptions options) {
  return add(object, engine::run().tweens->from(object, std::move(options)));
}

engine::TweenRef TransitionManager::add(engine::DisplayObject& object, engine::TweenRef tween) {
  // Entries of finished and cancelled tweens are dropped here, which bounds the list.
  std::erase_if(entries_, [](auto& entry) { return entry.tween->over(); });
  entries_.push_back({&object, tween});
  return tween;
}

void TransitionManager::cancel(const engine::DisplayObject& object) {
  for (auto& entry : entries_)
    if (entry.object == &object) entry.tween->cancel();
}

void TransitionManager::pauseAll() {
  if (paused_) return;
  paused_ = true;
  for (auto& entry : entries_) entry.tween->pause();
}

void TransitionManager::resumeAll() {
  if (!paused_) return;
  paused_ = false;
  for (auto& entry : entries_) entry.tween->resume();
}

void TransitionManager::cancelAll() {
  // Must be counted before the loop, since cancelled tweens no longer count. If none is going on,
  // the flag keeps its value.
  if (goingOn() > 0) paused_ = false;
  for (auto& entry : entries_) entry.tween->cancel();
  entries_.clear();
}

int TransitionManager::goingOn() const {
  return static_cast<int>(std::count_if(entries_.begin(), entries_.end(), [](auto& e) { return !e.tween->over(); }));
}

}  // namespace lib
