#include "lib/controls/confirm_button.hpp"

namespace lib::widget {

std::shared_ptr<SwitchButton> newNeedToConfirmButton2(Context& owner, const ConfirmOptions& options) {
  const auto tap = owner.guard([&owner] { owner.sndMgr->tap(); });
  const auto face = [tap](const std::string& image, Callback<ButtonEvent> onRelease) {
    return ButtonOptions{.image = image, .overScale = 0.95, .onEvent = [tap, onRelease](ButtonEvent event) {
                           if (event.phase == ButtonPhase::press) tap();
                           if (event.phase == ButtonPhase::release) onRelease(event);
                         }};
  };
  const auto ask = owner.guard([&owner, options](ButtonEvent event) {
    auto& button = static_cast<SwitchButton&>(*event.target.parent());
    owner.timerMgr.setTimeout(options.time, button.guard([&button, onResume = options.onResume] {
      button.switchBack();
      onResume();
    }));
    options.onFirstTap(event);
  });
  return ui::newSwitchButton(
      {.buttons = {face(options.img, ask), face(options.imgConfirm, options.onComfirm)}, .swicthMode = true});
}

}  // namespace lib::widget
