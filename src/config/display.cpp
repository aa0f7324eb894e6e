#include "config/display.hpp"

#include <cmath>

#include "app/screens/overlays.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/touch/touch_manager.hpp"

namespace config {

void setUpDisplay() {
  auto& stage = *engine::run().stage;
  const auto& window = engine::run().screen;
  const auto& screen = lib::app().screen;
  const double bandHeight = std::ceil(2 * window.topInset);

  // Between bands the ground is a little shorter than the screen box, so that no white line shows beside them.
  const auto ground =
      stage.add<engine::Rectangle>(screen.cx, screen.cy, screen.rw, screen.rh - (bandHeight > 0 ? 3 : 0));
  ground->name = "defaultBackground";
  ground->toBack();
  app::overlays();  // made now, so that the snow lies below the bands
  if (bandHeight <= 0) return;

  for (const double edge : {window.origin.y, window.origin.y + window.visible.height}) {
    const auto band = stage.add<engine::Rectangle>(screen.cx, edge, std::ceil(window.visible.width), bandHeight);
    band->name = edge < screen.cy ? "leftBlackMask" : "rightBlackMask";
    band->setColor({0, 0, 0});
    lib::addTouchBlocker(*band);
  }
}

}  // namespace config
