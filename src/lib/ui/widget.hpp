#pragma once
// A button for what cannot be undone: the first tap only brings up a second face, for a while.

#include "lib/context.hpp"
#include "lib/ui/switch_button.hpp"

namespace lib::widget {

struct ConfirmOptions {
  double time = 4500;  // ms until the first face returns, confirmed or not
  std::string img, imgConfirm;
  Callback<ButtonEvent> onComfirm = {}, onFirstTap = {};
  Callback<> onResume = {};
};

/// Returns a button that is in no group yet. The owner plays its sound and runs its timer.
std::shared_ptr<SwitchButton> newNeedToConfirmButton2(Context& owner, const ConfirmOptions&);

}  // namespace lib::widget
