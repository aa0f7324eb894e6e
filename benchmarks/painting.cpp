// What painting costs, without the editor around it.

#include <cmath>

#include "app/character/draw_config.hpp"
#include "app/character/paper_surface.hpp"
#include "app/character/spine_container_object.hpp"
#include "app_bench.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"

/// A frame in which a scribbling finger goes 300 units, with whichever brush takes longest at its largest size.
FIGURE(stroke_move_ms, "ms") {
  engine::Run run(bench::tablet());
  lib::App app;
  const auto head = run.stage->add<app::SpineContainerObject>(bench::largestFace());
  head->setPosition(768, 1024);
  const auto brush = std::make_shared<app::BaseBrush>();
  auto& canvas = *head->main().canvas();
  canvas.setBrush(brush);
  canvas.setDrawable(true);

  double slowest = 0;
  for (const auto& choice : app::DrawConfig::brushes) {
    brush->loadPreset(app::brushPreset(choice.preset));
    brush->setSizeScale(1.875);
    double angle = 0;
    const auto finger = [&](engine::TouchPhase phase) {
      angle += 1;
      run.touches->finger(1, phase, {768 + 313 * std::cos(angle), 1024 + 313 * std::sin(angle)});
    };
    finger(engine::TouchPhase::began);
    const auto move = [&] { finger(engine::TouchPhase::moved); };
    slowest = std::max(slowest, bench::frameTime(run, move, 50));
    finger(engine::TouchPhase::ended);
  }
  if (!canvas.isDirty()) throw engine::Error("Nothing was painted");
  return slowest;
}
