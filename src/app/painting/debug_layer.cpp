#include "app/painting/debug_layer.hpp"

#include <algorithm>

#include "lib/app.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace debug_layer {

using engine::Point;

std::vector<Point> prepare(std::span<const Point> points, double interpolation, const engine::Matrix& toContent) {
  auto dots = lib::linearInterpolation(points, interpolation);
  for (Point& dot : dots) dot = toContent.apply(dot);
  return dots;
}

}  // namespace debug_layer

DebugLayer::DebugLayer() : canvas_(add<RenderTextureCanvas>(lib::app().screen.rw, lib::app().screen.rh)) {
  canvas_->setPosition(lib::app().screen.bounds().centre());
  canvas_->setDrawable(false);
  brush.loadPreset(brushPreset("default"));
  brush.color = {1, 0, 0};
  brush.setSize(10);
}

void DebugLayer::draw(std::span<const engine::Point> points, int step, double interpolation,
                      const engine::Matrix& toContent) {
  timers_.cancelAll();
  canvas_->clear();
  const auto drawNext = [this, step, dots = debug_layer::prepare(points, interpolation, toContent),
                         done = size_t{0}](engine::Timer& timer) mutable {
    const auto next = std::span(dots).subspan(done);
    const auto batch = next.first(std::min<size_t>(step, next.size()));
    canvas_->drawMeshPointsDirectly(batch, brush);
    done += batch.size();
    if (done == dots.size()) timer.cancel();
  };
  timers_.setInterval(1, drawNext);
}

void DebugLayer::drawDirectly(std::span<const engine::Point> points, double interpolation,
                              const engine::Matrix& toContent) {
  canvas_->drawMeshPointsDirectly(debug_layer::prepare(points, interpolation, toContent), brush);
}

void DebugLayer::drawDotLine(std::span<const engine::Point> points, double interpolation,
                             const engine::Matrix& toContent) {
  std::vector<engine::Point> kept;
  for (size_t i = 0; const engine::Point dot : debug_layer::prepare(points, interpolation, toContent))
    if (i++ % 15 < 10) kept.push_back(dot);
  canvas_->drawMeshPointsDirectly(kept, brush);
}

}  // namespace app
