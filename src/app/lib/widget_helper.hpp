#pragma once
// The pop of a released button, and corner buttons that hide behind a small tab. Owners outlive what they are given to.

#include <memory>
#include <string>
#include <vector>

#include "lib/context.hpp"
#include "lib/ui/ui.hpp"

namespace app::WidgetHelper {

/// Swells to `outScale` and settles at `inScale` within 350 ms, while the screen takes no touches; then calls back.
/// When the owner cancels its tweens the screen is free again, and nothing is called.
void releaseAnimate(lib::Context& owner, engine::DisplayObject& target, lib::Callback<> callBack = {},
                    double outScale = 1.2, double inScale = 1);

struct HiddenTriggerOptions {
  engine::Point init, hide;  // where the buttons stand when shown and when hidden
  std::string imageFile = "assets/images/scene/common/ui1-shou.png";
  lib::ButtonType buttonType = lib::ButtonType::kvt_button;
};

/// The tab at the top left: a press sends it away and brings the buttons. Copies speak of the same tab.
struct HiddenTrigger {
  /// The buttons leave, then the tab comes.
  void hide() const;
  /// Both at once.
  void cancelHide() const;

  lib::Context* owner = nullptr;
  std::shared_ptr<lib::ImageButton> trigger;
  std::shared_ptr<engine::Group> buttonGroup;
  engine::Point hidden;
  double initY = 0, hideY = 0;  // of the tab
};
/// The tab begins out of sight.
HiddenTrigger addLeftTopHiddenTrigger(lib::Context& owner, engine::Group& parent, engine::Group& buttonGroup,
                                      const HiddenTriggerOptions&);

/// Calls `hide` when a finger comes down beside all the objects and `show` when one lifts, and lets every touch pass.
/// It lies on the stage, above all scenes, until the caller removes it.
std::shared_ptr<engine::Rectangle> addScreenHiddenDetect(
    const std::vector<std::shared_ptr<engine::DisplayObject>>& hiddenObjects, lib::Callback<> hide,
    lib::Callback<> show = {});

}  // namespace app::WidgetHelper
