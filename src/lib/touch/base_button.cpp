/*
 * Provides the press handling of a button: routing touches, scaling the target while it is
 * pressed, and settling which of several pressed buttons counts. Pressed buttons enter a list
 * shared through app(), where beatRivals() finds the others and withdraws their claims.
 * Separately, ignoreDrumming() leaves a mark on a group, which isMeant() looks for on the target
 * and all its ancestors.
 */
#include "lib/touch/base_button.hpp"

#include <typeinfo>
#include <vector>

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/touch/touch_manager.hpp"

namespace lib {
namespace {

/// The buttons that are being pressed and may still be released.
struct ClaimingButtons : std::vector<std::weak_ptr<BaseButton>> {};

/// The last call of `ignoreDrumming` for an object, on the frame clock in ms.
struct IgnoredDrumming {
  // A call at 1000 with `longest` 500 stores 1000 and 1500.
  double since = 0, until = 0;
};

}  // namespace

BaseButton::BaseButton(engine::DisplayObject& target, double overScale, std::optional<engine::Size> region,
                       Filter filter)
    : Component(target), region_(region), overScale_(overScale), filter_(filter) {}

void BaseButton::enable() {
  // The temporary shared pointer keeps the button alive until touch() returns, even if a listener
  // drops the last other reference.
  listening_ = TouchManager::route(target(), [this](auto& event) { return shared_from_this()->touch(event); });
}

bool BaseButton::isInside(engine::Point point) const {
  const engine::Bounds box = target().contentBounds();
  // A region replaces only the size; it stays centred on the target's present bounds.
  return (region_ ? engine::Bounds::around(box.centre(), *region_) : box).contains(point);
}

bool BaseButton::showPressed(bool pressed) {
  if (std::exchange(pressed_, pressed) == pressed) return false;
  if (pressed)
    shrink();
  else
    unshrink();
  return true;
}

// Listeners see the target at its rest scale. Afterwards it is scaled again only if the press
// still lasts, and a scale that they have set becomes the new rest scale.
void BaseButton::callAtRest(const std::function<void()>& listeners) {
  const bool wasShrunk = shrunk_;
  unshrink();
  listeners();
  if (wasShrunk && pressed_) shrink();
}

void BaseButton::shrink() {
  // A second run would take the pressed scale for the rest scale: with 2 and a factor of 0.9, it
  // would record 1.8 and never return to 2.
  if (std::exchange(shrunk_, true)) return;
  restScale_ = {target().xScale(), target().yScale()};
  target().setScale(restScale_.x * overScale_, restScale_.y * overScale_);
}

void BaseButton::unshrink() {
  if (!std::exchange(shrunk_, false)) return;
  // If a tween has set another scale meanwhile, that one stays.
  if (engine::Point{target().xScale(), target().yScale()} == restScale_ * overScale_)
    target().setScale(restScale_.x, restScale_.y);
}

bool BaseButton::isMeant(const engine::TouchEvent& press) const {
  for (const engine::DisplayObject* level = &target(); level; level = level->parent()) {
    const auto* ignored = level->findData<IgnoredDrumming>();
    // With the mark 1000 to 1500, a press at 1200 is refused if `drumsFastSince` is 900, but
    // accepted if it is 1100, after the mark. From 1500 on, the mark has no effect.
    if (ignored && press.drumsFastSince <= ignored->since && press.time < ignored->until) return false;
  }
  return true;
}

void BaseButton::setClaim(bool claims) {
  if (std::exchange(claims_, claims) == claims) return;
  auto& buttons = app().shared<ClaimingButtons>();
  // Removing this button first keeps it from being listed twice; expired entries go along with it.
  std::erase_if(buttons, [this](auto& button) { return button.expired() || button.lock().get() == this; });
  if (claims) buttons.push_back(std::static_pointer_cast<BaseButton>(shared_from_this()));
}

void BaseButton::beatRivals() {
  // Walks a copy, because setClaim() edits the shared list during the loop.
  for (const auto& entry : ClaimingButtons(app().shared<ClaimingButtons>())) {
    const auto held = entry.lock();
    BaseButton* rival = held.get();
    // Only buttons of exactly the same class compete, and this button's filter decides whether
    // they conflict.
    if (!rival || rival == this || typeid(*rival) != typeid(*this) || !filter_.checkConflict(rival->filter_)) continue;
    // The claim goes first, so the rival is off the list by the time onBeaten() runs; `held` keeps
    // it alive meanwhile.
    rival->setClaim(false);
    rival->onBeaten();
  }
}

void ignoreDrumming(engine::Group& group, double longest) {
  const double now = engine::run().now;
  // Replaces an earlier mark on the group, even one that would have lasted longer.
  group.data<IgnoredDrumming>() = {now, now + longest};
}

}  // namespace lib
