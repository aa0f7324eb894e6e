#include "app/ui/status/game_pause.hpp"

#include "app/lib/scene_helper.hpp"
#include "app/lib/widget_helper.hpp"
#include "app/model/loader/psd_loader/loader.hpp"
#include "lib/app.hpp"
#include "lib/ui/component/button.hpp"

namespace app {

Pause::Pause(lib::Context& ctx, Calls calls) : Trans(ctx) {
  name = "play_pause";
  lib::addDimmer(*this);
  const auto panel = LayoutLoader::createLayoutNode("play_pause");
  insert(panel);
  panel->centering();
  panel->setPosition(lib::app().screen.cx, lib::app().screen.cy);
  extend(panel);

  const auto addButton = [&](DisplayObject& button, lib::Button::Listener onRelease) {
    lib::Component::add<lib::Button>(button, {.onPress = [&ctx] { ctx.sndMgr->tap(); }, .onRelease = onRelease});
  };
  const auto leaveBy = [this](const std::function<void()>& call) {
    return [this, call] {
      const auto next = call;  // a copy, because the removal may free this callback
      remove();
      if (next) next();
    };
  };
  const auto addWayOut = [&](const char* buttonName, const std::function<void()>& call) {
    auto& button = *panel->getChild(buttonName);
    addButton(button, [&ctx, &button, leave = leaveBy(call)] { WidgetHelper::releaseAnimate(ctx, button, leave); });
  };

  addButton(*panel->getChild("close"), [this, leave = leaveBy(calls.cancelCall)] { onClose(leave); });
  const bool fromList = isPrevGallery() || isPrevSelect();
  panel->getChild(fromList ? "home" : "back")->setVisible(false);
  addWayOut(fromList ? "back" : "home", calls.backCall);
  addWayOut("edit", calls.editCall);
  addWayOut("replay", calls.restartCall);
}

}  // namespace app
