#pragma once
// The base of the popups whose panel is a layout document. The panel stands in the middle of the screen, and nothing
// behind the popup takes touches.
//
//   Question::Question(lib::Context& ctx, lib::Callback<> onYes) : LayoutPopup(ctx, "question") {
//     addWayOut("yes", onYes);
//     addCloseButton({});
//   }

#include <string>

#include "app/layout/psd_ui_manager.hpp"
#include "app/popups/trans.hpp"
#include "lib/core/callback.hpp"

namespace app {

class LayoutPopup : public Trans {
 protected:
  enum class Backdrop { dim, clear };

  /// The context plays the popup's sounds and runs its tweens.
  LayoutPopup(lib::Context& ctx, const std::string& layoutName, Backdrop = Backdrop::dim);

  // Each of these wires a button of the layout. Its press plays the tap sound. The callback may be empty.

  /// Its release calls back at once.
  void addButton(const std::string& key, lib::Callback<> onRelease);
  /// Its release lets it pop, and then calls back.
  void addPoppingButton(const std::string& key, const lib::Callback<>& onPopped);
  /// Its release lets it pop. Then the popup removes itself and calls back.
  void addWayOut(const std::string& key, const lib::Callback<>& onGone);
  /// The element is "close". Its release shrinks the panel away; then the popup removes itself and calls back.
  void addCloseButton(const lib::Callback<>& onGone);

  lib::Context& ctx_;
  const PsdUiManager ui_;
  const std::shared_ptr<LayoutNode> layout_ = ui_.getLayout();

 private:
  lib::Callback<> removeThen(const lib::Callback<>& onGone);
};

}  // namespace app
