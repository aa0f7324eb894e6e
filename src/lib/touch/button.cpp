#include "lib/touch/button.hpp"

#include <algorithm>

#include "engine/run.hpp"

namespace lib {
namespace {

struct ButtonSignal {
  Button::Signal signal;
  engine::TouchEvent& touch;
};

}  // namespace

Button::Button(engine::DisplayObject& target, Options options)
    : BaseButton(target, options.overScale, options.region, options.filter) {
  if (options.onPress) sigRegister(SIG_ON_PRESS, options.onPress);
  if (options.onRelease) sigRegister(SIG_ON_RELEASE, options.onRelease);
  if (options.ensure) sigRegister(SIG_ENSURE, options.ensure);
  if (options.onCancel) sigRegister(SIG_CANCEL, options.onCancel);
}

engine::Subscription Button::sigRegister(Signal signal, Listener listener) {
  return signals_.listen<ButtonSignal>([signal, listener](ButtonSignal& emitted) {
    if (emitted.signal == signal) listener(emitted.touch);
  });
}

void Button::sigEmit(Signal signal, engine::TouchEvent event) {
  const auto self = shared_from_this();
  const auto held = target().ref();
  event.target = held.get();
  callAtRest([&] { signals_.dispatch(ButtonSignal{signal, event}); });
}

bool Button::touch(engine::TouchEvent& event) {
  using enum engine::TouchPhase;
  auto& touches = *engine::run().touches;
  std::erase_if(fingers_, [&](auto id) { return !touches.isDown(id); });  // lifted while the button was disabled
  if (event.phase == began) {
    touches.setFocus(target(), event.id);
    if (!isMeant(event)) return true;  // it keeps the finger, so that this reaches nothing below
    fingers_.push_back(event.id);
    setClaim(true);
    show(true, event);
    sigEmit(SIG_ON_PRESS, event);
    return true;
  }
  if (fingers_.empty() || !(event.cancelsAll() || std::ranges::count(fingers_, event.id))) return false;
  if (event.phase == moved)
    show(isInside(event.point()), event);
  else
    end(event);
  return true;
}

void Button::show(bool pressed, const engine::TouchEvent& event) {
  if (showPressed(pressed)) sigEmit(pressed ? SIG_PRESS_VIEW : SIG_RELEASE_VIEW, event);
}

void Button::end(const engine::TouchEvent& event) {
  fingers_.clear();  // they stay with the button until they lift, so that they reach nothing below
  if (event.phase == engine::TouchPhase::cancelled) {
    sigEmit(SIG_CANCEL, event);
  } else if (hasClaim() && isInside(event.point())) {
    sigEmit(SIG_ON_RELEASE, event);
    beatRivals();
  } else {
    sigEmit(SIG_ENSURE, event);
  }
  setClaim(false);
  show(false, event);
}

}  // namespace lib
