#pragma once
// Numbers that run to a value: run().tweens->to(*moon, {.time = 400, .easing = Easing::outElastic, .xScale = 1.2});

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
  double time = 500;
  double delay = 0;
  Easing easing = Easing::linear;
  std::optional<double> x = {}, y = {}, xScale = {}, yScale = {}, rotation = {}, alpha = {}, width = {}, height = {};
  /// Parameters of the shape's effect.
  std::vector<std::pair<std::string, double>> effect = {};
  /// The values are relative.
  bool delta = false;
  /// After the delay; the start values are read behind it.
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
  void start(DisplayObject&);
  void write(DisplayObject&, double share);

  double begin_ = 0, pausedAt_ = 0;  // `begin_`: when the delay is over
  std::int64_t order_ = 0;
  bool started_ = false, paused_ = false, over_ = false;
  std::weak_ptr<DisplayObject> object_;
  std::vector<Track> tracks_;
  TweenOptions options_;
  Tweens* owner_ = nullptr;
};
using TweenRef = std::shared_ptr<Tween>;

/// Tweens of one object run side by side; on the same value the later started one writes last. They end exactly on
/// their values, and silently when the object is removed.
class Tweens {
 public:
  explicit Tweens(const double& clock) : now_(clock) {}
  ~Tweens();
  TweenRef to(DisplayObject&, TweenOptions);
  /// Sets the values at once and runs back to the present ones.
  TweenRef from(DisplayObject&, TweenOptions);
  void cancel(const DisplayObject&);
  int count() const;

  /// A pass of the loop begins: what is started from now on waits for the next one.
  void beginPass() { passOrder_ = lastOrder_; }
  void step();

 private:
  friend class Tween;
  std::vector<TweenRef> tweens_;
  std::vector<std::pair<TweenRef, std::shared_ptr<DisplayObject>>> complete_;
  std::int64_t lastOrder_ = 0, passOrder_ = 0;
  const double& now_;
};

}  // namespace engine
