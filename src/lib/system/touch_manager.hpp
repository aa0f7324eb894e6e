#pragma once
// Who gets a finger, and who keeps it from others. The focus itself is the engine's: `run().touches`.
//
//   addTouchBlocker(*darkBackground);          // nothing below it reacts
//   auto cover = std::make_shared<ScreenCover>();  // nothing reacts while it lives

#include <functional>
#include <memory>

#include "engine/display/shapes.hpp"
#include "engine/touch/touch.hpp"

namespace lib {

/// The object swallows every touch, and takes a finger away from a routed control below it.
engine::Subscription addTouchBlocker(engine::DisplayObject&);
/// An invisible blocker over the whole screen, on top of the group.
std::shared_ptr<engine::Rectangle> newTouchBlocker(engine::Group& parent);

/// A blocker above everything, as long as it lives. Any number of them may be up at once.
class ScreenCover {
 public:
  ScreenCover();
  ScreenCover(const ScreenCover&) = delete;
  ~ScreenCover() { blocker_->remove(); }

 private:
  std::shared_ptr<engine::Rectangle> blocker_;
};

/// The object's one way of being dragged: it takes the place of the one before. An empty one ends it.
void setTouchHandler(engine::DisplayObject&, std::function<bool(engine::TouchEvent&)>);

struct TouchManager {
  /// Listens to an object's touches. A finger that it holds and that meets a blocker above it arrives as cancelled.
  static engine::Subscription route(engine::DisplayObject&, std::function<bool(engine::TouchEvent&)>);
  /// Does the object whose listener is being called hold this touch?
  static bool isFocused(const engine::TouchEvent&);
  /// Is there a blocker above the object at this point of the screen?
  static bool isBlocked(const engine::DisplayObject&, engine::Point);
};

/// The one finger that a control follows.
///
///   if (event.phase == TouchPhase::began) grip.take(*this, event);
///   else if (!grip.follows(event)) return false;
///   else if (event.phase == TouchPhase::moved) setPosition(position() + grip.step(event, *parent()));
class Grip {
 public:
  /// The object holds the finger from now on. An earlier finger is let go, so that a resting one is not in the way.
  void take(engine::DisplayObject&, const engine::TouchEvent&);
  /// Is it an event of this finger, or the cancelling of all touches? With the finger's last event the grip opens.
  bool follows(const engine::TouchEvent&);
  /// How far the finger went since the last step, in the coordinates of an object.
  engine::Point step(const engine::TouchEvent&, const engine::DisplayObject& space);
  void release();
  /// 0: none.
  engine::TouchId id() const { return id_; }

 private:
  engine::TouchId id_ = 0;
  const engine::DisplayObject* holder_ = nullptr;  // only to be compared
  engine::Point last_;
};

}  // namespace lib
