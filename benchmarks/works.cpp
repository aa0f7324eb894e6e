// What it costs to store a work, and to show the largest one.

#include "app/works/works.hpp"

#include "app/character/combination_object.hpp"
#include "app/character/paper_surface.hpp"
#include "app/character/spine_monster.hpp"
#include "app/painting/presets.hpp"
#include "app/works/course.hpp"
#include "bench.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"

/// By the clock on the wall, the saving of a work with five painted parts: the head, the body and three limbs.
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
  // Takes the last five parts in the order of parts(). The span needs the role to have at least
  // five.
  for (const auto& part : std::span(parts).last(5)) {
    app::PaperSurface& surface = *part->surfaces().at(0);
    surface.canvas()->setBrush(brush);
    surface.canvas()->setDrawable(true);
    for (int i = 0; i <= 60; ++i) {
      // For i from 0 to 60 a stroke gets one began, 59 moved and one ended, so it is closed before
      // the next part's begins.
      const auto phase = i == 0   ? engine::TouchPhase::began
                         : i < 60 ? engine::TouchPhase::moved
                                  : engine::TouchPhase::ended;
      // The angle grows by half a radian a step and the factor from 0 to 0.5, so the spiral makes
      // nearly five turns (30 radians) and ends at most half the width and half the height from
      // its start.
      const engine::Point onSpiral{surface.width() * std::cos(i * 0.5), surface.height() * std::sin(i * 0.5)};
      run.touches->finger(1, phase, surface.toContent(onSpiral * (i / 120.0)));
      run.frame();
    }
    surface.canvas()->setDrawable(false);
    if (!surface.getPaint()) throw engine::Error("Nothing was painted on " + part->name);
  }
  bench::frame(run);

  // The painting lies outside the timed part. Each of the seven runs saves the same role under its
  // own Work::fresh().
  const auto save = [&] {
    if (!app::Works::save(app::Work::fresh(), *role)) throw engine::Error("The save failed");
  };
  return bench::medianOf(7, [&] { return bench::wallTime(save); });
}

/// A frame of a dancer that has all the parts, pieces and corners that a character's budget allows.
FIGURE(dancer_largest_ms, "ms") {
  using engine::Json;
  engine::Run run(bench::tablet());
  lib::App app;
  const Json transform = {{"x", 0}, {"y", 0}, {"xScale", 0.2}, {"yScale", 0.2}, {"rotation", 0}};
  Json piece = {{"spineType", "cutoff"}, {"transform", transform}, {"custom", {{"material", "large/1"}}}};
  // The corners lie 4.5 degrees apart on a circle of radius 100, stored flat as x, y, x, y: corner
  // 0 gives 100, 0 and corner 20 about 0, 100.
  for (int corner = 0; corner < 80; ++corner) {
    piece["custom"]["vertices"].push_back(100 * std::cos(corner * M_PI / 40));
    piece["custom"]["vertices"].push_back(100 * std::sin(corner * M_PI / 40));
  }
  Json leg = {{"spineType", "other"}, {"spine", "roles1/princess"}, {"transform", transform}};
  leg["partials"].push_back(Json::array({"legL", 1}));
  // Round brackets make 79 copies of the leg; braces would make a list of the number and one leg.
  // With the group below there are 80 entries, and its 400 pieces have 32000 corners together.
  Json info(79, leg);
  info.push_back({{"spineType", "customGroup"},
                  {"spine", "body/custom"},
                  {"transform", transform},
                  {"children", Json(400, piece)}});
  const auto dancer = run.stage->add<app::SpineMonster>(app::CharacterDocument::read({{"info", info}}, {}).value());
  dancer->setPosition(768, 1024);
  // The loop keeps the dancer moving through all the measured frames.
  dancer->playAnim("home1", {.loop = true});
  return bench::frameTime(run, {}, 40);
}
