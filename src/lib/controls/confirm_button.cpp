#include "lib/controls/confirm_button.hpp"

namespace lib::widget {
namespace {

ButtonOptions soundingFace(Context& owner, const std::string& image, const Callback<ButtonEvent>& onRelease) {
  const auto tap = owner.guard([&owner] { owner.sndMgr->tap(); });
  return {.image = image, .overScale = 0.95, .onEvent = [tap, onRelease](ButtonEvent event) {
            if (event.phase == ButtonPhase::press) tap();
            if (event.phase == ButtonPhase::release) onRelease(event);
          }};
}

}  // namespace

std::shared_ptr<SwitchButton> newNeedToConfirmButton2(Context& owner, const ConfirmOptions& options) {
  const auto ask = owner.guard([&owner, options](ButtonEvent event) {
    auto& button = static_cast<SwitchButton&>(*event.target.parent());
    owner.timerMgr.setTimeout(options.time, button.guard([&button, onResume = options.onResume] {
      button.switchBack();
      onResume();
    }));
    options.onFirstTap(event);
  });
  return ui::newSwitchButton(
      {.buttons = {soundingFace(owner, options.img, ask), soundingFace(owner, options.imgConfirm, options.onComfirm)},
       .swicthMode = true});
}

std::shared_ptr<SwitchButton> newSwitchButton(Context& owner, const std::string& img, const std::string& imgConfirm,
                                              const Callback<ButtonEvent>& topRelease,
                                              const Callback<ButtonEvent>& bottomRelease) {
  return ui::newSwitchButton(
      {.buttons = {soundingFace(owner, img, topRelease), soundingFace(owner, imgConfirm, bottomRelease)}});
}

}  // namespace lib::widget
