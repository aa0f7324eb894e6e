/*
 * Stacks the brush buttons, spreads them out and announces the chosen preset. The first tap on the
 * stack only spreads it; a tap while it is spread picks a brush. Child order is the memory of the
 * choice: the last child is the brush on top, and both hiding the others and choosing again go by
 * it.
 */
#include "app/screens/editor/color/brush_selector.hpp"

#include <algorithm>
#include <utility>

#include "app/character/draw_config.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/zoom.hpp"
#include "lib/touch/button.hpp"

namespace app {

BrushSelector::BrushSelector(lib::Context& ctx, Spread spread) : ctx_(ctx), spread_(spread) {
  const std::string folder = "assets/images/scene/draw/buttons/";
  for (const DrawConfig::Brush& brush : DrawConfig::brushes) {
    const auto button = add<engine::Group>();
    button->name = brush.preset;
    // The list is still empty for the first button only, so just that one shows; sending each new
    // one to the back keeps it on top.
    button->setVisible(buttons_.empty());
    button->toBack();
    buttons_.push_back(button);

    const auto base = lib::app().images->newImageRect(*button, folder + "brush_base.png");
    const auto icon = lib::app().images->newImageRect(*button, folder + std::string(brush.filename));
    lib::zoomObject(*icon, {base->width() - 16, base->height() - 16}, lib::Fit::clamp);
    const auto release = [this, &button = *button, preset = brush.preset] { onRelease(button, preset); };
    lib::Component::add<lib::Button>(*button, {.onRelease = release});
  }
}

void BrushSelector::onRelease(engine::Group& button, std::string_view preset) {
  if (!popped_) return pop();
  button.toFront();
  shrink();
  dispatch(SelectBrush{preset});
}

void BrushSelector::pop() {
  if (std::exchange(popped_, true)) return;
  engine::Point place;
  for (const auto& button : buttons_) {
    button->setVisible(true);
    ctx_.transMgr.cancel(*button);
    ctx_.transMgr.to(*button, {.time = 700, .easing = engine::Easing::outElastic, .x = place.x, .y = place.y});
    // Buttons 100 wide stand at 0, 96 and 192, overlapping by 4.
    const double pitch = button->width() - 4;
    place = place + (spread_ == Spread::right ? engine::Point{pitch, 0} : engine::Point{0, -pitch});
  }
}

void BrushSelector::shrink() {
  if (!std::exchange(popped_, false)) return;
  // Runs as each slide ends, so the other buttons stay in sight until they have reached the stack.
  const auto hideUnlessOnTop = [this](DisplayObject& button) { button.setVisible(&button == children().back().get()); };
  for (const auto& button : buttons_) {
    ctx_.transMgr.cancel(*button);
    ctx_.transMgr.to(*button,
                     {.time = 500, .easing = engine::Easing::outExpo, .x = 0, .y = 0, .onComplete = hideUnlessOnTop});
  }
}

void BrushSelector::resetToDefaultBrush() {
  const auto onTop = std::ranges::find(DrawConfig::brushes, children().back()->name, &DrawConfig::Brush::preset);
  shrink();
  dispatch(SelectBrush{onTop->preset});
}

}  // namespace app
