/*
 * Joins two buttons into one switch: a release on the first face starts a timer on the owner and
 * calls onFirstTap, and a release on the second calls onComfirm. Both faces hold the owner by
 * reference, so it must outlive them.
 */
#include "lib/ui/widget.hpp"

namespace lib::widget {

std::shared_ptr<SwitchButton> newNeedToConfirmButton2(Context& owner, const ConfirmOptions& options) {
  const auto face = [&owner](const std::string& image, Callback<ButtonEvent> onRelease) {
    return ButtonOptions{.image = image, .overScale = 0.95, .onEvent = [&owner, onRelease](ButtonEvent event) {
                           if (event.phase == ButtonPhase::press) owner.sndMgr->tap();
                           if (event.phase == ButtonPhase::release) onRelease(event);
                         }};
  };
  const auto ask = [&owner, options](ButtonEvent event) {
    const auto weak = event.target.parent()->weak<SwitchButton>();
    owner.timerMgr.setTimeout(options.time, [weak, onResume = options.onResume] {
      const auto button = weak.lock();
      // A removed button may still be held by someone, so both are checked; onResume is then
      // skipped too.
      if (!button || button->removed()) return;
      button->switchBack();
      onResume();
    });
    options.onFirstTap(event);
  };
  return ui::newSwitchButton(
      {.buttons = {face(options.img, ask), face(options.imgConfirm, options.onComfirm)}, .swicthMode = true});
}

}  // namespace lib::widget
