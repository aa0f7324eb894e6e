#include "engine/time/tweens.hpp"

#include <algorithm>
#include <array>

#include "engine/core/calls.hpp"
#include "engine/display/shapes.hpp"

namespace engine {
namespace {

/// Sums of frame times may fall short of an end by a rounding error.
constexpr double tweenSlack = 1e-6;
constexpr int objectProperties = 8;

/// Returns pointers to the options' values, in the order of `Property`.
template <class Options>
auto tweenValues(Options& o) {
  return std::array<decltype(&o.x), objectProperties>{&o.x,        &o.y,     &o.xScale, &o.yScale,
                                                      &o.rotation, &o.alpha, &o.width,  &o.height};
}

/// Returns the object as a shape. Throws if it is none, because only shapes have effects.
Shape& tweenShape(DisplayObject& object) {
  if (auto* shape = dynamic_cast<Shape*>(&object)) return *shape;
  throw Error(std::string("A ") + object.kind() + " has no effect to run");
}

}  // namespace

void Tween::cancel() { over_ = true; }

void Tween::pause() {
  if (paused_ || !owner_) return;
  paused_ = true;
  pausedAt_ = owner_->now_;
}

void Tween::resume() {
  if (!paused_ || !owner_) return;
  paused_ = false;
  begin_ += owner_->now_ - pausedAt_;
}

void Tween::start(DisplayObject& object) {
  started_ = true;
  if (options_.onStart) protect(options_.onStart);
  const auto add = [&](int property, double present, double value) {
    tracks_.push_back({property, present, options_.delta ? present + value : value});
  };
  const auto values = tweenValues(options_);
  for (int i = 0; i < objectProperties; ++i)
    if (*values[i]) add(i, object.get(Property(i)), **values[i]);
  for (size_t i = 0; i < options_.effect.size(); ++i)
    add(objectProperties + i, tweenShape(object).effectParameter(options_.effect[i].first), options_.effect[i].second);
}

void Tween::write(DisplayObject& object, double share) {
  const double way = share < 1 ? ease(options_.easing, share) : 1;
  for (const Track& track : tracks_) {
    const double value = share < 1 ? track.from + (track.to - track.from) * way : track.to;
    if (track.property < objectProperties)
      object.set(Property(track.property), value);
    else
      static_cast<Shape&>(object).setEffectParameter(options_.effect[track.property - objectProperties].first, value);
  }
  if (options_.onStep) options_.onStep(way);
}

Tweens::~Tweens() {
  for (auto& tween : tweens_) tween->owner_ = nullptr;
}

TweenRef Tweens::to(DisplayObject& object, TweenOptions options) {
  if (!options.effect.empty()) tweenShape(object);
  auto tween = std::make_shared<Tween>();
  tween->object_ = object.weak();
  tween->options_ = std::move(options);
  tween->begin_ = now_ + tween->options_.delay;
  tween->order_ = ++lastOrder_;
  tween->owner_ = this;
  tweens_.push_back(tween);
  if (tween->options_.time <= 0 && tween->options_.delay <= 0) {  // `onComplete` still waits for the next frame
    tween->start(object);
    tween->write(object, 1);
    tween->tracks_.clear();
  }
  return tween;
}

TweenRef Tweens::from(DisplayObject& object, TweenOptions options) {
  const auto values = tweenValues(options);
  for (int i = 0; i < objectProperties; ++i) {
    if (!*values[i]) continue;
    const double present = object.get(Property(i));
    object.set(Property(i), options.delta ? present + **values[i] : **values[i]);
    *values[i] = present;
  }
  for (auto& [name, value] : options.effect) {
    Shape& shape = tweenShape(object);
    const double present = shape.effectParameter(name);
    shape.setEffectParameter(name, options.delta ? present + value : value);
    value = present;
  }
  options.delta = false;
  return to(object, std::move(options));
}

void Tweens::cancel(const DisplayObject& object) {
  for (auto& tween : tweens_)
    if (tween->object_.lock().get() == &object) tween->cancel();
}

int Tweens::count() const {
  return std::count_if(tweens_.begin(), tweens_.end(), [](auto& tween) { return !tween->over_; });
}

void Tweens::step() {
  advance();
  // All values of this frame are written before the first callback looks at them.
  callCompleted();
  sweep();
}

void Tweens::advance() {
  const size_t count = tweens_.size();  // callbacks may add others
  for (size_t i = 0; i < count; ++i) {
    Tween& tween = *tweens_[i];
    if (tween.over_ || tween.order_ > passOrder_) continue;
    auto object = tween.object_.lock();
    if (!object || object->removed()) {
      tween.cancel();
      continue;
    }
    const double played = now_ - tween.begin_ + tweenSlack;
    if (tween.paused_ || played < 0) continue;
    const double share = played < tween.options_.time ? played / tween.options_.time : 1;
    const bool good = protect([&] {
      if (!tween.started_) tween.start(*object);
      if (!tween.over_) tween.write(*object, share);
    });
    if (!good) tween.cancel();
    if (share == 1) complete_.emplace_back(tweens_[i], std::move(object));
  }
}

void Tweens::callCompleted() {
  for (auto& [tween, object] : complete_) {
    if (tween->over_ || object->removed()) continue;
    tween->over_ = true;
    if (tween->options_.onComplete) protect([&] { tween->options_.onComplete(*object); });
  }
  complete_.clear();
}

void Tweens::sweep() {
  // Destructors of the callbacks' captures may start and cancel tweens, so they must not run inside `erase_if`.
  for (size_t i = 0; i < tweens_.size(); ++i)
    if (tweens_[i]->over_) std::exchange(tweens_[i]->options_, {});
  std::erase_if(tweens_, [](auto& tween) {
    const TweenOptions& options = tween->options_;
    return tween->over_ && !options.onStart && !options.onStep && !options.onComplete;
  });
}

}  // namespace engine
