#pragma once
// Numbers that run to a value: run().tweens->to(*moon, {.time = 400, .easing = Easing::outElastic, .xScale = 1.2});

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace engine {

class DisplayObject;
class Tweens;

enum class Easing { linear, outQuad, outExpo, inExpo, inCubic, inCirc, outElastic };
double ease(Easing, double t);

struct TweenOptions {
  double time = 500;
  double delay = 0;
  Easing easing = Easing::linear;
  std::optional<double> x = {}, y = {}, xScale = {}, yScale = {}, rotation = {}, alpha = {}, width = {}, height = {};
  /// Parameters of the shape's effect.
  std::vector<std::pair<std::string, double>> effect = {};
  /// The values are relative.
  bool delta = false;
  std::function<void()> onStart = {};
  std::function<void(DisplayObject&)> onComplete = {};
};

class Tween {
 public:
  /// Calls nothing back.
  void cancel();
  void pause();
  void resume();
  bool over() const { return over_; }

 private:
  friend class Tweens;
  struct Track {
    int property;  // of the object, or beyond the last one of its effect
    double from, to;
  };
  std::weak_ptr<DisplayObject> object_;
  TweenOptions options_;
  std::vector<Track> tracks_;
  double begin_ = 0, pausedAt_ = 0;
  bool started_ = false, paused_ = false, over_ = false;
  Tweens* owner_ = nullptr;
};
using TweenRef = std::shared_ptr<Tween>;

/// Tweens of one object run side by side; on the same value the later started one writes last. They end exactly on
/// their values, and silently when the object is removed.
class Tweens {
 public:
  TweenRef to(DisplayObject&, TweenOptions);
  /// Sets the values at once and runs back to the present ones.
  TweenRef from(DisplayObject&, TweenOptions);
  void cancel(const DisplayObject&);
  void step(double now);
  int count() const;

 private:
  friend class Tween;
  std::vector<TweenRef> tweens_;
  double now_ = 0;
};

}  // namespace engine
