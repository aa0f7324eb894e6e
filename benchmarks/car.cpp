// The car game: how soon a road stands, and what a frame of the drive costs.

#include <algorithm>

#include "app/games/car/car.hpp"
#include "app/games/car/road.hpp"
#include "app/sounds.hpp"
#include "app/works/cars.hpp"
#include "app_bench.hpp"
#include "config/start.hpp"
#include "engine/graphics/renderer.hpp"
#include "lib/sound/sound_set.hpp"

namespace {

constexpr int road = 7;

/// Whole rides take thousands of frames, so they are played in a tiny window.
constexpr int tinyWidth = 96, tinyHeight = 128;

/// Drives for half a minute, which is a whole road, and returns the time of every frame.
std::vector<double> drive() {
  static const std::vector<double> times = [] {
    engine::Run run({.windowless = true, .width = tinyWidth, .height = tinyHeight, .seed = 1});
    lib::App app;
    config::startWith(app::SceneInfo::car().name, app::CarParams{.levelID = road});
    bench::frames(run, 60);
    run.touches->finger(1, engine::TouchPhase::began, {1400, 1000});
    std::vector<double> frames;
    for (int i = 0; i < 1200; ++i) frames.push_back(bench::timeOfFrame(run));
    return frames;
  }();
  return times;
}

/// Returns the time of a drawn frame while a road with so many middle pieces passes by, on which all balls lie still.
double frameOfRoad(int pieces) {
  engine::Run run(bench::tablet());
  const lib::App app;
  app::setUpSounds();
  const lib::SoundSet sounds("car");
  lib::Context context;
  const auto view = run.stage->add<engine::Group>();
  levels::LevelScene scene(context, *view, app::roadOptions());
  double x = scene.add("levelstart", {}, "road");
  for (int i = 0; i < pieces; ++i) x = scene.add("level" + std::to_string(road), {x, 0}, "road");
  scene.begin();
  bench::frames(run, 300);
  return bench::frameTime(run, [&] { view->translate(-25, 0); });
}

}  // namespace

/// From the home screen to the first drawn frame, as it happens behind the closed curtain.
FIGURE(car_open_ms, "ms") {
  engine::Run run(bench::tablet());
  lib::App app;
  config::startWith(app::SceneInfo::home().name);
  return bench::openingTime(app::SceneInfo::car({.levelID = road}), 5, [] { app::gotoScene(app::SceneInfo::home()); });
}

/// A frame of the drive, without drawing.
FIGURE(car_frame_ms, "ms") { return bench::median(drive()); }

FIGURE(car_worst_ms, "ms") { return std::ranges::max(drive()); }

/// The most draw calls in one frame of a ride on a tablet, the app's buttons included, until the gift. No other sample
/// car takes as many as the engine with its bubbles and its smoke.
FIGURE(car_draw_calls, "calls") {
  engine::Run run({.windowless = true, .width = 1536, .height = 2048, .seed = 1});
  lib::App app;
  config::startWith(app::SceneInfo::car().name, app::CarParams{.levelID = road, .work = app::sampleCars().at(5)});
  bench::frames(run, 60);
  run.touches->finger(1, engine::TouchPhase::began, {1400, 1000});
  int most = 0;
  for (int i = 0; i < 200 && !player::findVisible(*run.stage, "carGift"); ++i) {
    run.renderer->drawStage();
    most = std::max(most, run.renderer->drawCalls());
    bench::frames(run, 10);
  }
  return most;
}

/// The time of a frame on a road four times as long, as a multiple.
FIGURE(road_growth, "times") {
  return bench::medianOf(3, [] { return frameOfRoad(4) / frameOfRoad(1); });
}

/// A frame of two cars whose three chimneys smoke.
FIGURE(car_chimneys_ms, "ms") {
  engine::Run run(bench::tablet());
  const lib::App app;
  lib::Context context;
  run.physics->start({}, 60);
  std::vector<std::shared_ptr<app::Car>> cars;
  for (const int number : {1, 6}) {
    cars.push_back(run.stage->add<app::Car>(context, app::sampleCars().at(number - 1), app::CarOptions{.scale = 0.2}));
    cars.back()->start();
    cars.back()->setPosition({768, 150. * number});
    cars.back()->setSpeed(160);
  }
  bench::frames(run, 200);  // until the air is full of smoke
  return bench::frameTime(run);
}
