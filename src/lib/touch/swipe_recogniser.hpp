#pragma once
// Listens to the whole screen, tells what each stroke of a finger means, and lets sparkles follow it. The controls on
// the screen go on working.
//
//   SwipeRecogniser swipes(*this, {.openGestureTail = SwipeRecogniser::Tail::bright});
//   for (Gesture swipe : swipes.gestureResult()) if (swipe == Gesture::up) jump();
//   swipes.clearResultList();

#include <memory>
#include <string>
#include <vector>

#include "engine/core/events.hpp"
#include "engine/core/geometry.hpp"
#include "engine/time/tweens.hpp"
#include "lib/context.hpp"
#include "lib/touch/gesture.hpp"

namespace engine {
class Group;
class Image;
class Rectangle;
class Text;
struct TouchEvent;
}  // namespace engine

namespace lib {

/// It follows one finger at a time. A control that takes the finger over ends the stroke, which then has no result.
class SwipeRecogniser {
 public:
  enum class Tail { none, bright, soft };
  struct Options {
    /// Gives a result every 500 ms while a finger moves, in place of one for each stroke.
    bool timerFlag = false;
    std::string openGestureAudio = {};  // the key of a sound that plays while the finger moves
    Tail openGestureTail = Tail::none;
    bool isText = false;  // shows the name of the last gesture, for developers
  };

  /// Sparkles and timer run on the owner, and pause with it. The owner must outlive the recogniser.
  SwipeRecogniser(Context& owner, Options);
  SwipeRecogniser(const SwipeRecogniser&) = delete;
  ~SwipeRecogniser();

  /// Returns the gestures since the list was cleared, oldest first.
  const std::vector<Gesture>& gestureResult() const { return resultList_; }
  void clearResultList() { resultList_.clear(); }
  /// While it is paused it hears no touches.
  void pause() { pause_ = true; }
  void resume() { pause_ = false; }

 private:
  struct Sparkle {
    std::shared_ptr<engine::Image> image;
    engine::TweenRef fading;
  };
  void touch(const engine::TouchEvent&);
  void classify();
  void beginTail(engine::Point);
  void drawBezierTail(engine::Point finger);
  void light(engine::Point);

  Context& owner_;
  const Options options_;
  std::vector<Gesture> resultList_;
  std::vector<engine::Point> points_;  // of the stroke in progress, in content coordinates
  std::int64_t finger_ = 0;            // the touch that is followed, or 0
  bool pause_ = false;
  engine::TimerRef timer_;

  std::shared_ptr<engine::Group> group_;  // lies above the whole stage
  std::shared_ptr<engine::Text> textGest_;
  std::vector<Sparkle> sparkles_;
  size_t jetIdx_ = 0;  // the next sparkle to use
  // The end of the last curve of the tail, and the last point of the finger that it has taken in.
  engine::Point prevPos_, currPos_;
};

}  // namespace lib
