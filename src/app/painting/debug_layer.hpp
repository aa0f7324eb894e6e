#pragma once
// Lines for debugging, over the whole screen. Its brush is red and 10 wide, and may be changed at any time.
//
//   auto lines = run().stage->add<DebugLayer>();
//   lines->brush.color = {0, 0.5, 1};
//   lines->draw(outline, 8, 10, part->toContentMatrix());

#include <limits>
#include <span>

#include "app/painting/render_texture_canvas.hpp"
#include "lib/time/timer_manager.hpp"

namespace app {

class DebugLayer : public engine::Group {
 public:
  DebugLayer();

  BaseBrush brush;

  // These draw a dot at each point, and every `interpolation` units between them. The points are in the coordinates of
  // an object, or else on the screen.

  static constexpr double nothingBetween = std::numeric_limits<double>::infinity();
  /// Clears the layer, and draws `step` dots in each frame, so that their order shows.
  void draw(std::span<const engine::Point>, int step = 8, double interpolation = nothingBetween,
            const engine::Matrix& toContent = {});
  void drawDirectly(std::span<const engine::Point>, double interpolation = nothingBetween,
                    const engine::Matrix& toContent = {});
  /// Leaves out the last five of every fifteen dots.
  void drawDotLine(std::span<const engine::Point>, double interpolation = nothingBetween,
                   const engine::Matrix& toContent = {});

 protected:
  void onRemove() override { timers_.cancelAll(); }

 private:
  const std::shared_ptr<RenderTextureCanvas> canvas_;
  lib::TimerManager timers_;
};

}  // namespace app
