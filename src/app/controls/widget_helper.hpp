#pragma once
// The pop of a released button, and corner buttons that hide behind a small tab.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "lib/context.hpp"
#include "lib/controls/image_button.hpp"

namespace app::WidgetHelper {

/// Returns the usual `onEvent` of an image button: a press plays the owner's tap sound, and a release calls back. It
/// does nothing once the owner has ended.
lib::Callback<lib::ButtonEvent> tapThen(lib::Context& owner, lib::Callback<lib::ImageButton&> onRelease);

/// Scales the target up to `outScale` and back to `inScale` in 350 ms, and then calls back. Both scales are absolute.
/// The screen takes no touches meanwhile. If the owner cancels its tweens, touches work again and nothing is called.
void releaseAnimate(lib::Context& owner, engine::DisplayObject& target, lib::Callback<> callBack = {},
                    double outScale = 1.2, double inScale = 1);

struct HiddenTriggerOptions {
  engine::Point init, hide;  // the button group's position when it is shown and when it is hidden
  std::string imageFile = "assets/images/scene/common/ui1-shou.png";
  lib::ButtonType buttonType = lib::ButtonType::kvt_button;
};

/// A tab at the top left of the screen. A press sends it away and brings the buttons in. Copies refer to the same tab.
struct HiddenTrigger {
  std::function<void()> hide = {};        // slides the buttons out, and then the tab in
  std::function<void()> cancelHide = {};  // does both at the same time
  std::shared_ptr<lib::ImageButton> trigger;
  std::shared_ptr<engine::Group> buttonGroup;
  double initY = 0, hideY = 0;  // the tab's y when it is shown and when it is hidden
};
/// Adds the tab to `parent`, above the screen's top edge. It does nothing once the owner has ended.
HiddenTrigger addLeftTopHiddenTrigger(lib::Context& owner, engine::Group& parent, engine::Group& buttonGroup,
                                      const HiddenTriggerOptions&);

/// An invisible layer over the screen that lets every touch pass.
class ScreenHiddenDetect : public engine::Rectangle {
 public:
  explicit ScreenHiddenDetect(lib::Callback<> show);
  /// Does what a lifted finger does.
  void release();
  /// Tells whether a finger that came down on the layer is still down.
  bool handTouch = false;

 private:
  const lib::Callback<> show_;
};
/// Adds a layer that calls `hide` when a finger comes down outside all the given objects, and `show` when any finger
/// lifts. It stays on the stage, above all scenes, until the caller removes it.
std::shared_ptr<ScreenHiddenDetect> addScreenHiddenDetect(
    const std::vector<std::shared_ptr<engine::DisplayObject>>& hiddenObjects, const lib::Callback<>& hide,
    lib::Callback<> show = {});

}  // namespace app::WidgetHelper
