// What it costs to store a work.

#include "app/model/works.hpp"

#include "app/lib/graphics/brushes/presets.hpp"
#include "app/lib/spine_helper/combination_object.hpp"
#include "app/lib/spine_helper/paper_surface.hpp"
#include "app/model/course.hpp"
#include "bench.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"

/// The five topmost parts are scribbled on: the head, the body and three limbs.
FIGURE(save_ms, "ms") {
  engine::Run run(bench::tablet());
  lib::App app;
  const auto document = app::CharacterDocument::load(app::allCourses().back().source()).value();
  const auto role = run.stage->add<app::CombinationObject>(document, app::PartOptions{.editMode = true});
  role->setPosition(768, 1024);
  const auto brush = std::make_shared<app::BaseBrush>();
  brush->loadPreset(app::brushPreset("brush09"));
  brush->setSize(60);
  const auto parts = role->parts();
  for (const auto& part : std::span(parts).last(5)) {
    app::PaperSurface& surface = *part->surfaces().at(0);
    surface.canvas()->setBrush(brush);
    surface.canvas()->setDrawable(true);
    for (int i = 0; i <= 60; ++i) {
      const auto phase = i == 0   ? engine::TouchPhase::began
                         : i < 60 ? engine::TouchPhase::moved
                                  : engine::TouchPhase::ended;
      const engine::Point onSpiral{surface.width() * std::cos(i * 0.5), surface.height() * std::sin(i * 0.5)};
      run.touches->finger(1, phase, surface.toContent(onSpiral * (i / 120.0)));
      run.frame();
    }
    surface.canvas()->setDrawable(false);
    if (!surface.getPaint()) throw engine::Error("Nothing was painted on " + part->name);
  }
  bench::frame(run);

  std::vector<double> times;
  for (int i = 0; i < 7; ++i)
    times.push_back(bench::wallTime([&] {
      if (!app::Works::save(app::Work::fresh(), *role)) throw engine::Error("The save failed");
    }));
  return bench::median(times);
}
