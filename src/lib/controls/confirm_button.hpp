#pragma once
// Buttons with two faces. The owner plays the tap sound of each.

#include "lib/context.hpp"
#include "lib/controls/switch_button.hpp"

namespace lib::widget {

struct ConfirmOptions {
  double time = 4500;           // ms until the first face returns, confirmed or not
  std::string img, imgConfirm;  // the paths of the first and the second face
  Callback<ButtonEvent> onComfirm = {}, onFirstTap = {};
  Callback<> onResume = {};  // the first face has returned
};

/// Returns a button for something that cannot be undone. The first tap only shows the second face for a while, and a
/// tap on that one confirms. The owner runs the timer.
std::shared_ptr<SwitchButton> newNeedToConfirmButton2(Context& owner, const ConfirmOptions&);

/// Returns a button whose second face stays once the first one was released, until the caller's `switchBack`.
std::shared_ptr<SwitchButton> newSwitchButton(Context& owner, const std::string& img, const std::string& imgConfirm,
                                              const Callback<ButtonEvent>& topRelease,
                                              const Callback<ButtonEvent>& bottomRelease = {});

}  // namespace lib::widget
