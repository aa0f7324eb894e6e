#include "app/controls/widget_helper.hpp"

#include <algorithm>

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/time/slide_toggle.hpp"
#include "lib/touch/touch_manager.hpp"

namespace app::WidgetHelper {

lib::Callback<lib::ButtonEvent> tapThen(lib::Context& owner, lib::Callback<lib::ImageButton&> onRelease) {
  return owner.guard([&owner, onRelease](lib::ButtonEvent event) {
    if (event.phase == lib::ButtonPhase::press) owner.sndMgr->tap();
    if (event.phase == lib::ButtonPhase::release) onRelease(event.target);
  });
}

void releaseAnimate(lib::Context& owner, engine::DisplayObject& target, lib::Callback<> callBack, double outScale,
                    double inScale) {
  // The tweens hold the cover, so it goes with them however they end.
  auto cover = std::make_shared<std::optional<lib::ScreenCover>>(std::in_place);
  const auto done = [cover, callBack](auto&) {
    cover->reset();
    callBack();
  };
  const auto settle = [&owner, inScale, done](engine::DisplayObject& swollen) {
    owner.transMgr.to(swollen, {.time = 150, .xScale = inScale, .yScale = inScale, .onComplete = done});
  };
  owner.transMgr.cancel(target);
  owner.transMgr.to(
      target,
      {.time = 200, .easing = engine::Easing::outExpo, .xScale = outScale, .yScale = outScale, .onComplete = settle});
}

HiddenTrigger addLeftTopHiddenTrigger(lib::Context& owner, engine::Group& parent, engine::Group& buttonGroup,
                                      const HiddenTriggerOptions& options) {
  const lib::ScreenBox& screen = lib::app().screen;
  const auto trigger = lib::ui::newButton({.image = options.imageFile, .type = options.buttonType});
  const auto group = buttonGroup.ref<engine::Group>();
  HiddenTrigger tab{.trigger = trigger,
                    .buttonGroup = group,
                    .initY = screen.t + 0.15 * trigger->height(),
                    .hideY = screen.t - 0.5 * trigger->height()};
  const auto bringTab = [&owner, trigger, y = tab.initY](auto&...) {
    lib::objectTransIn(*trigger, {.y = y, .transMgr = &owner.transMgr});
  };
  const auto sendButtons = [&owner, group, to = options.hide](std::function<void(engine::DisplayObject&)> then) {
    lib::objectTransOut(*group, {.x = to.x, .y = to.y, .transMgr = &owner.transMgr, .onComplete = std::move(then)});
  };
  tab.hide = owner.guard([=] { sendButtons(bringTab); });
  tab.cancelHide = owner.guard([=] {
    bringTab();
    sendButtons({});
  });
  trigger->name = "trigger";
  trigger->setPosition(screen.l + 0.4 * trigger->width(), tab.hideY);
  parent.insert(trigger);

  const auto bringButtons = [&owner, group, to = options.init](auto&) {
    const auto wake = [group](auto&) { lib::stopChildrenTouch(*group, false); };
    if (!lib::objectTransIn(*group, {.x = to.x, .y = to.y, .transMgr = &owner.transMgr, .onComplete = wake}))
      wake(*group);
  };
  trigger->onEvent = owner.guard([&owner, group, hideY = tab.hideY, bringButtons](lib::ButtonEvent event) {
    if (event.phase != lib::ButtonPhase::press) return;
    owner.sndMgr->tap();
    if (lib::objectTransOut(event.target, {.y = hideY, .transMgr = &owner.transMgr, .onComplete = bringButtons}))
      lib::stopChildrenTouch(*group, true);
  });
  return tab;
}

ScreenHiddenDetect::ScreenHiddenDetect(lib::Callback<> show)
    : Rectangle(lib::app().screen.cx, lib::app().screen.cy, lib::app().screen.rw, lib::app().screen.rh),
      show_(std::move(show)) {
  name = "hidden_detect";
  setVisible(false);
  setHitTestable(true);
}

void ScreenHiddenDetect::release() {
  lib::app().log.debug("--------------------- HiddenTouch Ended ---------------------");
  handTouch = false;
  show_();
}

std::shared_ptr<ScreenHiddenDetect> addScreenHiddenDetect(
    const std::vector<std::shared_ptr<engine::DisplayObject>>& hiddenObjects, const lib::Callback<>& hide,
    lib::Callback<> show) {
  auto detector = engine::run().stage->add<ScreenHiddenDetect>(std::move(show));
  detector->listen<engine::TouchEvent>([&detector = *detector, hiddenObjects, hide](engine::TouchEvent& event) {
    const auto touched = [&](auto& object) { return object->contentBounds().contains(event.point()); };
    if (event.phase == engine::TouchPhase::began) {
      detector.handTouch = true;
      if (std::ranges::none_of(hiddenObjects, touched)) hide();
    } else if (event.phase == engine::TouchPhase::ended) {
      detector.release();
    }
  });
  return detector;
}

}  // namespace app::WidgetHelper
