#pragma once
// A button for something that cannot be undone. The first tap only shows a second face for a while, and a tap on that
// one confirms.

#include "lib/context.hpp"
#include "lib/controls/switch_button.hpp"

namespace lib::widget {

struct ConfirmOptions {
  double time = 4500;           // ms until the first face returns, confirmed or not
  std::string img, imgConfirm;  // the paths of the first and the second face
  Callback<ButtonEvent> onComfirm = {}, onFirstTap = {};
  Callback<> onResume = {};  // the first face has returned
};

/// Returns a button that is in no group yet. The owner plays its sound and runs its timer.
std::shared_ptr<SwitchButton> newNeedToConfirmButton2(Context& owner, const ConfirmOptions&);

}  // namespace lib::widget
