/*
 * Stacks all buttons in one group and switches between them by visibility alone. Each change of
 * button goes through `setDefault`, which keeps `curIdx_` and the visible button in step.
 */
#include "lib/controls/switch_button.hpp"

#include "engine/run.hpp"
#include "engine/time/tweens.hpp"
#include "lib/graphics/display_ext.hpp"

namespace lib {

SwitchButton::SwitchButton(const SwitchOptions& options) : pops_(options.swicthMode) {
  if (options.buttons.empty()) throw engine::Error("A switch needs a button");
  for (ButtonOptions entry : options.buttons) {
    entry.type = ButtonType::button;
    if (options.autoSwitch)
      entry.onEvent = [this, onEvent = entry.onEvent](ButtonEvent event) {
        // Switching comes first, so `onEvent` already sees the new number: releasing button 1 of 3
        // gives it a `curIdx()` of 2. On the last button only `onEvent` acts.
        if (event.phase == ButtonPhase::release) switchToNext();
        onEvent(event);
      };
    buttons_.push_back(entry.defaultList.empty() ? ui::newButton(entry) : ui::newGroupButton(entry));
    insert(buttons_.back());
  }
  buttons_.front()->toFront();
  setDefault(1);
}

void SwitchButton::switchToNext() {
  // This also stops a switch whose buttons are all hidden, for instance after `setDefault(0)`.
  if (curIdx_ < 1 || curIdx_ >= std::ssize(buttons_)) return;
  setDefault(curIdx_ + 1);
  if (!pops_) return;
  button(curIdx_).setScale(0.1);
  engine::run().tweens->to(button(curIdx_), {.time = 200, .xScale = 1, .yScale = 1});
}

void SwitchButton::switchBack() {
  if (curIdx_ <= 1 || curIdx_ > std::ssize(buttons_)) return;
  setDefault(curIdx_ - 1);
  cancelAllTouchEvent(*this);
}

void SwitchButton::setDefault(int idx) {
  curIdx_ = idx;
  for (int i = 1; i <= std::ssize(buttons_); ++i) button(i).setVisible(i == idx);
}

}  // namespace lib
