#include "app/popups/pause.hpp"

#include "app/screens/my_scene.hpp"

namespace app {

Pause::Pause(lib::Context& ctx, const Calls& calls) : LayoutPopup(ctx, "play_pause") {
  name = "play_pause";
  const bool cameFromList = isPrevGallery() || isPrevSelect();
  layout_->getChild(cameFromList ? "home" : "back")->setVisible(false);
  addWayOut(cameFromList ? "back" : "home", calls.backCall);
  addWayOut("edit", calls.editCall);
  addWayOut("replay", calls.restartCall);
  addCloseButton(calls.cancelCall);
}

}  // namespace app
