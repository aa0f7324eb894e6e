#include "config/display.hpp"

#include <cmath>

#include "app/screens/overlays.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/touch/touch_manager.hpp"

namespace config {

void setUpDisplay() {
  auto& stage = *engine::run().stage;
  const auto& window = engine::run().screen;
  const auto& screen = lib::app().screen;
  const double bandHeight = std::ceil(2 * window.topInset);
  if (window.ratio <= 0.5)  // scenery only: a child's work is made of the other pictures, and is saved in full size
    for (const char* scenery : {"assets/psd/", "assets/images/scene/game/"})
      engine::run().textures->halveBelow(scenery);

  engine::run().renderer->defaultBackground = {1, 1, 1};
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
