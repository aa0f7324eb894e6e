#include "app/controls/hide_button.hpp"

#include "lib/time/slide_toggle.hpp"

namespace app {

HideButton::HideButton(lib::Context& owner, Options options) : owner_(owner), options_(std::move(options)) {
  setPosition(options_.hide);
  listen<engine::TouchEvent>([this](engine::TouchEvent& event) { return touch(event); });
}

bool HideButton::touch(const engine::TouchEvent& event) {
  if (event.phase != engine::TouchPhase::began) return false;
  if (!shown_)
    appear();
  else if (options_.hideTime > 0)
    setTimeOutCount(0);
  else
    hide();
  return options_.hideTime > 0;
}

void HideButton::appear() {
  if (std::exchange(shown_, true)) return;
  lib::objectTransIn(*this, {.time = options_.time,
                             .x = options_.appear.x,
                             .y = options_.appear.y,
                             .transMgr = &owner_.transMgr,
                             .onComplete = [this](auto&) { options_.onAppearComplete(); }});
  setTimeOutCount(0);
  options_.onAppear();
}

void HideButton::hide() {
  if (!std::exchange(shown_, false)) return;
  owner_.timerMgr.clearTimer(std::exchange(countdown_, nullptr));
  lib::objectTransOut(*this, {.time = options_.time,
                              .x = options_.hide.x,
                              .y = options_.hide.y,
                              .transMgr = &owner_.transMgr,
                              .onComplete = [this](auto&) { options_.onHideComplete(); }});
  options_.onHide();
}

void HideButton::setTimeOutCount(double passed) {
  if (!shown_ || options_.hideTime <= 0) return;
  owner_.timerMgr.clearTimer(countdown_);
  countdown_ = owner_.timerMgr.setTimeout(options_.hideTime - passed, guard([this] { hide(); }));
}

void HideButton::pauseHide() {
  if (countdown_) countdown_->pause();
}

void HideButton::resumeHide() {
  if (countdown_) countdown_->resume();
}

void HideButton::setTouchHide() {
  if (!elsewhere_) elsewhere_ = WidgetHelper::addScreenHiddenDetect({ref()}, guard([this] { hide(); }));
}

void HideButton::onRemove() {
  if (elsewhere_) std::exchange(elsewhere_, nullptr)->remove();
}

}  // namespace app
