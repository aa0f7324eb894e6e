#pragma once
// What a paused game shows: go on, leave, edit the character or play again. The popup itself pauses nothing.
//
//   game.manualPause();
//   view().add<Pause>(*this, Pause::Calls{.cancelCall = [this] { game.manualResume(); }})->popup();

#include "app/popups/layout_popup.hpp"

namespace app {

class Pause : public LayoutPopup {
 public:
  /// The popup has removed itself when one of them is called. Each may be empty.
  struct Calls {
    lib::Callback<> cancelCall = {}, backCall = {}, restartCall = {}, editCall = {};
  };

  Pause(lib::Context& ctx, const Calls&);
};

}  // namespace app
