#include "lib/touch/pinch_zoom_rotate.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "engine/run.hpp"
#include "engine/touch/mouse.hpp"
#include "lib/app.hpp"
#include "lib/math/geometry.hpp"

namespace lib {
namespace {

/// Fingers that come down closer together than so many units count as one, because they would scale wildly.
constexpr double pinchDotRadius = 50;

}  // namespace

PinchZoomRotate::PinchZoomRotate(engine::DisplayObject& target, Options options)
    : Component(target), options_(std::move(options)) {
  if (options_.onBegan) sigRegister(SIG_ON_BEGAN, options_.onBegan);
  if (options_.onFingers) sigRegister(SIG_ON_FINGERS, options_.onFingers);
  if (options_.onMoved) sigRegister(SIG_ON_MOVED, options_.onMoved);
  if (options_.onScaled) sigRegister(SIG_ON_SCALED, options_.onScaled);
  if (options_.onScaleEnded) sigRegister(SIG_ON_SCALE_ENDED, options_.onScaleEnded);
  if (options_.onEnded) sigRegister(SIG_ON_ENDED, options_.onEnded);
  if (options_.onCancelled) sigRegister(SIG_ON_CANCELLED, options_.onCancelled);
}

engine::Subscription PinchZoomRotate::sigRegister(Signal signal, Callback<int> listener) {
  return signals_.listen<Signal>([this, signal, listener](Signal emitted) {
    if (emitted == signal) listener(std::ssize(dots_));
  });
}

void PinchZoomRotate::enable() {
  Component::enable();
  target().data<engine::TakesTwoFingers>().at = [this](engine::Point at) {
    return !options_.shape || options_.shape(at);
  };
}

void PinchZoomRotate::disable() {
  Component::disable();
  target().data<engine::TakesTwoFingers>().at = {};
  dropAll();
}

bool PinchZoomRotate::touch(engine::TouchEvent& event) {
  using enum engine::TouchPhase;
  if (event.phase == began) return add(event);
  const auto dot = event.cancelsAll() ? dots_.begin() : std::ranges::find(dots_, event.id, &Dot::id);
  if (dot == dots_.end()) return false;
  if (event.phase == moved) {
    dot->at = event.point();
    if (dot->mark) dot->mark->setPosition(dot->at);
    step();
  } else if (event.phase == ended) {
    lift(dot);
  } else {
    dropAll();
    emit(SIG_ON_CANCELLED);
  }
  return true;
}

bool PinchZoomRotate::add(const engine::TouchEvent& event) {
  auto& touches = *engine::run().touches;
  // Forgets the fingers whose focus was lost without an event.
  std::erase_if(dots_, [&](Dot& dot) { return !dot.mark && touches.focus(dot.id) != &target(); });
  if (const auto near = dotAt(event.point()); near != dots_.end()) {
    // The new finger takes the dot over, whether another one rests there or the mouse has left it behind.
    near->id = event.id;
    near->at = event.point();
    touches.setFocus(target(), event.id);
    recentre();
    return true;
  }
  if (dots_.empty() && options_.shape && !options_.shape(event.point())) return false;
  touches.setFocus(target(), event.id);
  dots_.push_back({event.id, event.point()});
  app().log.debug("newTrackDot!!!!!");
  if (engine::run().device->simulator) showMark(dots_.back());
  recentre();
  if (dots_.size() == 1) emit(SIG_ON_BEGAN);
  emit(SIG_ON_FINGERS);
  return true;
}

void PinchZoomRotate::step() {
  const Change change = track();
  const engine::Point from = std::exchange(centre_, centre());
  engine::DisplayObject& object = options_.carried ? *options_.carried : target();
  const auto moveOrigin = [&](engine::Point content) {
    const engine::Point step = object.parent()->toLocal(content) - object.position();
    object.translate(step.x, step.y);
  };
  if (dots_.size() == 1) {
    if (!options_.move) return;
    moveOrigin(object.toContent({}) + (centre_ - from));
    emit(SIG_ON_MOVED);
    return;
  }
  if (options_.carried)
    moveOrigin(centre_ + rotateAboutPoint((object.toContent({}) - from) * change.scale, {}, change.turn));
  if (options_.rotate) object.rotate(change.turn);
  if (!options_.zoom) return;
  const auto [min, max] = options_.scaleRange;
  object.setScale(std::clamp(object.xScale() * change.scale, min, max),
                  std::clamp(object.yScale() * change.scale, min, max));
  emit(SIG_ON_SCALED);
}

void PinchZoomRotate::lift(std::vector<Dot>::iterator dot) {
  const bool scaled = dots_.size() > 1 && options_.zoom;
  if (!dot->mark) {
    app().log.debug("!!!remove dot!!!");
    dots_.erase(dot);
  }
  recentre();
  if (scaled) emit(SIG_ON_SCALE_ENDED);
  emit(SIG_ON_ENDED);
}

void PinchZoomRotate::dropAll() {
  if (!dots_.empty()) app().log.debug("!!!remove dotssss!!!");
  auto& touches = *engine::run().touches;
  for (const Dot& dot : std::exchange(dots_, {})) {
    if (touches.focus(dot.id) == &target()) touches.clearFocus(dot.id);
    if (dot.mark) dot.mark->remove();
  }
  doubleClicks_.cancel();
}

engine::Point PinchZoomRotate::centre() const {
  engine::Point mean;
  for (const Dot& dot : dots_) mean = mean + dot.at * (1.0 / dots_.size());
  return mean;
}

PinchZoomRotate::Change PinchZoomRotate::track() {
  Change mean;
  for (Dot& dot : dots_) {
    const double angle = std::exchange(dot.angle, angleOf(centre_, dot.at));
    const double before = std::exchange(dot.distance, distance(centre_, dot.at));
    const bool offCentre = before >= 1 && dot.distance >= 1;  // a finger on the centre has no direction
    mean.turn += (offCentre ? angleTranslate(dot.angle - angle) : 0) / dots_.size();
    mean.scale += (offCentre ? dot.distance / before : 1) / dots_.size();
  }
  return mean;
}

void PinchZoomRotate::recentre() {
  centre_ = centre();
  track();
}

std::vector<PinchZoomRotate::Dot>::iterator PinchZoomRotate::dotAt(engine::Point point) {
  return std::ranges::find_if(dots_, [&](const Dot& dot) { return distance(dot.at, point) <= pinchDotRadius; });
}

void PinchZoomRotate::showMark(Dot& dot) {
  dot.mark = engine::run().stage->add<engine::Circle>(dot.at.x, dot.at.y, pinchDotRadius);
  dot.mark->setAlpha(0.5);
  dot.mark->listen<engine::TouchEvent>(
      target().guard([this](engine::TouchEvent& event) { return shared_from_this()->touch(event); }));
  doubleClicks_ = engine::run().events.listen<engine::TapEvent>([this](engine::TapEvent& click) {
    if (click.count == 2 && dotAt({click.x, click.y}) != dots_.end()) dropAll();
  });
}

}  // namespace lib
