#pragma once
// The tweens of one owner. They pause and go together.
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

  engine::TweenRef to(engine::DisplayObject&, engine::TweenOptions);
  /// Sets the values at once and runs back to the present ones.
  engine::TweenRef from(engine::DisplayObject&, engine::TweenOptions);
  /// The object's tweens that were started here.
  void cancel(const engine::DisplayObject&);

  /// What starts while the others pause runs.
  void pauseAll();
  void resumeAll();
  void cancelAll();
  /// Tweens that are not over.
  int goingOn() const;

 private:
  struct Entry {
    const engine::DisplayObject* object;  // only to be compared
    engine::TweenRef tween;
  };
  engine::TweenRef add(engine::DisplayObject&, engine::TweenRef);

  std::vector<Entry> entries_;
  bool paused_ = false;
};

}  // namespace lib
