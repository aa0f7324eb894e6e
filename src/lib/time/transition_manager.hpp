#pragma once
// The tweens of one owner. They pause together and are cancelled when the manager is destroyed. A cancelled tween
// leaves its object as it is and calls nothing back.
//
//   transitions.to(*card, {.time = 300, .easing = engine::Easing::outExpo, .alpha = 1});

#include <vector>

#include "engine/time/tweens.hpp"

namespace lib {

class TransitionManager {
 public:
  TransitionManager() = default;
  TransitionManager(const TransitionManager&) = delete;
  ~TransitionManager() { cancelAll(); }

  /// Animates the object from its present values to the given ones.
  engine::TweenRef to(engine::DisplayObject&, engine::TweenOptions);
  /// Sets the given values at once and animates the object back to those that it had.
  engine::TweenRef from(engine::DisplayObject&, engine::TweenOptions);
  /// Cancels those of the object's tweens that this manager started.
  void cancel(const engine::DisplayObject&);
  /// Lets go of a tween, which then runs on whatever becomes of this manager.
  void remove(const engine::TweenRef& tween) {
    std::erase_if(entries_, [&](const Entry& entry) { return entry.tween == tween; });
  }

  /// Pauses the tweens that exist now, unless the manager is paused already. One that is started during the pause runs.
  void pauseAll();
  void resumeAll();
  void cancelAll();
  /// Returns the number of tweens that have neither finished nor been cancelled.
  int goingOn() const;

 private:
  struct Entry {
    const engine::DisplayObject* object;  // never dereferenced, because it may be gone
    engine::TweenRef tween;
  };
  engine::TweenRef add(engine::DisplayObject&, engine::TweenRef);

  std::vector<Entry> entries_;
  bool paused_ = false;
};

}  // namespace lib
