#pragma once
// Blocking touches, and following one finger. The touch focus itself is kept by the engine, in `run().touches`.
//
//   addTouchBlocker(*darkBackground);          // nothing below it reacts
//   auto cover = std::make_shared<ScreenCover>();  // nothing reacts while it lives

#include <functional>
#include <memory>

#include "engine/display/shapes.hpp"
#include "engine/touch/touch.hpp"

namespace lib {

/// Makes the object swallow every touch on it, until the subscription is cancelled. A control below it that listens
/// through `TouchManager::route` also loses a finger that it already holds. Not for use in the object's constructor.
engine::Subscription addTouchBlocker(engine::DisplayObject&);
/// Adds an invisible blocker that covers the whole screen on top of the group.
std::shared_ptr<engine::Rectangle> newTouchBlocker(engine::Group& parent);

/// Blocks the whole screen, above all that is on the stage now, until it is destroyed. Several may exist at once.
class ScreenCover {
 public:
  ScreenCover();
  ScreenCover(const ScreenCover&) = delete;
  ~ScreenCover() { blocker_->remove(); }

 private:
  std::shared_ptr<engine::Rectangle> blocker_;
};

/// Sets a touch listener that replaces the one set here before. An empty handler only removes the old one.
void setTouchHandler(engine::DisplayObject&, std::function<bool(engine::TouchEvent&)>);

/// Returns a touch listener for an object, which then holds every finger that comes down on it. It hears nothing while
/// two or more fingers are held by objects that pass the check. A finger that lifts no longer counts.
std::function<bool(engine::TouchEvent&)> createFunctionListener(
    std::function<bool(engine::TouchEvent&)> listener, std::function<bool(const engine::DisplayObject&)> check);

/// Sees the touches of an object before its own listener does, such as a gesture that may still become of them.
struct GestureMgr {
  std::function<void(engine::TouchEvent&)> touch;
  /// These keep the touches of these phases (began and moved, or ended and cancelled) from the object's listener.
  bool shouldDelayBeganTouches = false, shouldDelayEndedTouches = false;
};

struct TouchManager {
  /// Listens to an object's touches. If a finger that the object holds is on a blocker above the object, its event
  /// arrives as cancelled.
  static engine::Subscription route(engine::DisplayObject&, std::function<bool(engine::TouchEvent&)>);
  /// Lets go of all fingers and drops the touch listeners of everything on the stage.
  static void cleanUp();
  /// Tells whether the event's target has the focus of this touch.
  static bool isFocused(const engine::TouchEvent&);
  /// Watches an object whose touches are listened to through `route`, in place of an earlier watcher. A null ends it.
  static void registerGestureMgr(engine::DisplayObject& view, std::shared_ptr<GestureMgr>);
  static void unregisterGestureMgr(engine::DisplayObject& view) { registerGestureMgr(view, nullptr); }
  /// Tells whether a blocker lies above the object at a point in content coordinates.
  static bool isBlocked(const engine::DisplayObject&, engine::Point);
};

/// The one finger that a control follows.
///
///   if (event.phase == TouchPhase::began) grip.take(*this, event);
///   else if (!grip.follows(event)) return false;
///   else if (event.phase == TouchPhase::moved) setPosition(position() + grip.step(event, *parent()));
class Grip {
 public:
  /// Gives the object the focus of this finger and follows it from now on, so that a resting hand blocks nothing. An
  /// earlier finger does nothing until it lifts: the object keeps its focus, so that it reaches nothing below.
  void take(engine::DisplayObject&, const engine::TouchEvent&);
  /// Tells whether the event belongs to this finger or cancels all touches. An ended or cancelled event releases it.
  bool follows(const engine::TouchEvent&);
  /// Returns how far the finger has moved since `take` or the last step, in the local coordinates of `space`.
  engine::Point step(const engine::TouchEvent&, const engine::DisplayObject& space);
  void release();
  /// Returns 0 while no finger is held.
  engine::TouchId id() const { return id_; }

 private:
  engine::TouchId id_ = 0;
  const engine::DisplayObject* holder_ = nullptr;  // never dereferenced, because it may be gone
  engine::Point last_;
};

}  // namespace lib
