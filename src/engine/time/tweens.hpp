#pragma once
// Tweens animate properties of a display object: `run().tweens`. App code usually starts them through a
// `lib::TransitionManager`, which pauses and cancels them with their owner.
//
//   run().tweens->to(*moon, {.time = 400, .easing = Easing::outElastic, .xScale = 1.2});

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/time/easing.hpp"

namespace engine {

class DisplayObject;
class Tweens;

struct TweenOptions {
  double time = 500;  // ms
  double delay = 0;   // ms before the tween begins
  Easing easing = Easing::linear;
  /// The end values. A property without one is left alone.
  std::optional<double> x = {}, y = {}, xScale = {}, yScale = {}, rotation = {}, alpha = {}, width = {}, height = {};
  /// End values for parameters of the effect, by name. The object must be a `Shape`.
  std::vector<std::pair<std::string, double>> effect = {};
  /// If set, the end values are added to the start values.
  bool delta = false;
  /// Called when the delay is over, just before the start values are read.
  std::function<void()> onStart = {};
  /// Called in every frame with the fraction of the way that is done, for what is no property of the object.
  std::function<void(double way)> onStep = {};
  /// Called when the end values are reached, but not if the tween is cancelled or its object is removed.
  std::function<void(DisplayObject&)> onComplete = {};
};

class Tween {
 public:
  /// Stops the tween where it is, without calling `onComplete`.
  void cancel();
  void pause();
  void resume();
  /// Tells whether the tween has completed or was cancelled.
  bool over() const { return over_; }

 private:
  friend class Tweens;
  struct Track {
    int property;  // a `Property`; higher numbers stand for the entries of `TweenOptions::effect`
    double from, to;
  };
  void start(DisplayObject&);
  void write(DisplayObject&, double share);

  double begin_ = 0;  // the frame clock at which the delay is over
  double pausedAt_ = 0;
  std::int64_t order_ = 0;  // tweens are numbered in the order of their start
  bool started_ = false, paused_ = false, over_ = false;
  std::weak_ptr<DisplayObject> object_;
  std::vector<Track> tracks_;
  TweenOptions options_;
  Tweens* owner_ = nullptr;
};
using TweenRef = std::shared_ptr<Tween>;

/// Several tweens of one object run side by side; where they share a property, the one that was started last wins. A
/// tween ends exactly on its end values. It is cancelled when its object is removed.
class Tweens {
 public:
  explicit Tweens(const double& clock) : now_(clock) {}
  ~Tweens();
  /// Animates the object from its present values to the given ones. Without time and delay, it sets them at once.
  TweenRef to(DisplayObject&, TweenOptions);
  /// Sets the given values at once, and animates the object back to those that it had.
  TweenRef from(DisplayObject&, TweenOptions);
  /// Cancels all tweens of an object.
  void cancel(const DisplayObject&);
  /// Returns the number of tweens that are not over.
  int count() const;

  /// The run calls this as a frame begins. Tweens that are started from then on wait for the next frame.
  void beginPass() { passOrder_ = lastOrder_; }
  /// Writes the values for the present frame clock, and calls the callbacks. The run calls it once a frame.
  void step();

 private:
  friend class Tween;
  void advance();
  void callCompleted();
  void sweep();

  std::vector<TweenRef> tweens_;
  std::vector<std::pair<TweenRef, std::shared_ptr<DisplayObject>>> complete_;
  std::int64_t lastOrder_ = 0, passOrder_ = 0;
  const double& now_;
};

}  // namespace engine
