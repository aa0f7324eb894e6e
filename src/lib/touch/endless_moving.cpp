#include "lib/touch/endless_moving.hpp"

#include <cmath>

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"

namespace lib {

EndlessMoving::EndlessMoving(engine::DisplayObject& target, Options options) : Component(target), options_(options) {
  if (!dynamic_cast<engine::Group*>(&target))
    throw engine::Error("EndlessMoving component must be add to a displayGroupObject");
}

void EndlessMoving::enable() {
  listening_ = engine::run().events.listen<engine::FrameEvent>([this](const engine::FrameEvent& frame) {
    step(options_.direction * std::abs(options_.speed) * engine::Run::framesIn(frame.delta));
  });
}

void EndlessMoving::step(double way) {
  constexpr double overlap = 10;  // hides the seams
  auto& row = static_cast<engine::Group&>(target());
  const ScreenBox& screen = app().screen;
  for (const auto& child : row.children()) {
    const engine::Bounds own = child->contentBounds(), all = row.contentBounds();
    double x = own.centre().x;
    if (way < 0 && own.xMax < screen.l) x = all.xMax + own.width() / 2 - overlap;
    if (way > 0 && own.xMin > screen.r) x = all.xMin - own.width() / 2 + overlap;
    const engine::Point step = row.toLocal({x, 0}) - row.toLocal({own.centre().x, 0});
    child->translate(step.x, step.y);
  }
  row.translate(way, 0);
}

}  // namespace lib
