#pragma once
// What a paused game shows: go on, leave, edit the character or play again. The popup itself pauses nothing.
//
//   game.manualPause();
//   view().add<Pause>(*this, Pause::Calls{.cancelCall = [this] { game.manualResume(); }})->popup();

#include <functional>

#include "app/ui/status/transform.hpp"

namespace app {

class Pause : public Trans {
 public:
  /// The popup has removed itself when one of them is called. Each may be empty.
  struct Calls {
    std::function<void()> cancelCall = {}, backCall = {}, restartCall = {}, editCall = {};
  };

  Pause(lib::Context& ctx, Calls);
};

}  // namespace app
