#include "lib/touch/tap.hpp"

#include <algorithm>

#include "engine/run.hpp"
#include "lib/app.hpp"

namespace lib {
namespace {

/// The taps that a finger is down on.
struct PressedTaps : std::vector<std::weak_ptr<Tap>> {};

}  // namespace

Tap::Tap(engine::DisplayObject& target, Options options) : Component(target), region_(options.region) {
  if (options.onTapBegan) sigRegister(SIG_ON_TAP_BEGAN, options.onTapBegan);
  if (options.onTapEnded) sigRegister(SIG_ON_TAP_ENDED, options.onTapEnded);
  if (options.onTapCancelled) sigRegister(SIG_ON_TAP_CANCELLED, options.onTapCancelled);
}

engine::Subscription Tap::sigRegister(Signal signal, Callback<Tap&> listener) {
  return signals_.listen<Signal>([this, signal, listener](Signal emitted) {
    if (emitted == signal) listener(*this);
  });
}

void Tap::emit(Signal signal) {
  const auto self = shared_from_this();  // a callback may remove the component or its target
  const auto held = target().ref();
  signals_.dispatch(signal);
}

bool Tap::touch(engine::TouchEvent& event) {
  if (event.phase == engine::TouchPhase::moved) return false;
  if (event.endsTouch()) {
    for (const Press& press : std::vector(presses_))
      if (press.id == event.id || event.id == 0) decide(press.id, event.phase);
    return false;
  }
  auto& pressed = app().shared<PressedTaps>();
  std::erase_if(pressed, [](auto& tap) { return tap.expired() || tap.lock()->presses_.empty(); });
  pressed.push_back(std::static_pointer_cast<Tap>(shared_from_this()));

  const auto watch = [this, id = event.id] {
    const auto press = std::ranges::find(presses_, id, &Press::id);
    if (!staysNear(*press) || !engine::run().touches->isDown(id)) decide(id, engine::TouchPhase::cancelled);
  };
  presses_.push_back({event.id, event.point() - target().toContent({}), event.point(), timers_.setInterval(10, watch)});
  emit(SIG_ON_TAP_BEGAN);
  return false;
}

void Tap::decideAll(engine::TouchId id, engine::TouchPhase end) {
  for (const auto& entry : PressedTaps(app().shared<PressedTaps>()))
    if (const auto tap = entry.lock()) tap->decide(id, end);
}

void Tap::decide(engine::TouchId id, engine::TouchPhase end) {
  const auto press = std::ranges::find(presses_, id, &Press::id);
  if (press == presses_.end()) return;
  const bool tapped = end == engine::TouchPhase::ended && staysNear(*press);
  press->watching->cancel();
  presses_.erase(press);
  emit(tapped ? SIG_ON_TAP_ENDED : SIG_ON_TAP_CANCELLED);
}

bool Tap::staysNear(const Press& press) const {
  return engine::Bounds::around(target().toContent({}) + press.offset, region_).contains(press.finger);
}

}  // namespace lib
