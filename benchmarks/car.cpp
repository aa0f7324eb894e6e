// The car game: how soon a road stands, and what a frame of the drive costs.

#include <algorithm>

#include "app_bench.hpp"
#include "config/start.hpp"

namespace {

constexpr int road = 7;

/// Drives for half a minute, which is a whole road, and returns the time of every frame.
std::vector<double> drive() {
  static const std::vector<double> times = [] {
    engine::Run run({.windowless = true, .width = 96, .height = 128, .seed = 1});
    lib::App app;
    config::startWith(app::SceneInfo::car().name, app::CarParams{road, 1});
    bench::frames(run, 60);
    run.touches->finger(1, engine::TouchPhase::began, {1400, 1000});
    std::vector<double> frames;
    for (int i = 0; i < 1200; ++i) frames.push_back(bench::timeOfFrame(run));
    return frames;
  }();
  return times;
}

}  // namespace

/// From the home screen to the first drawn frame, as it happens behind the closed curtain.
FIGURE(car_open_ms, "ms") {
  engine::Run run(bench::tablet());
  lib::App app;
  config::startWith(app::SceneInfo::home().name);
  return bench::openingTime(app::SceneInfo::car({road, 1}), 5, [] { app::gotoScene(app::SceneInfo::home()); });
}

/// A frame of the drive, without drawing.
FIGURE(car_frame_ms, "ms") { return bench::median(drive()); }

FIGURE(car_worst_ms, "ms") { return std::ranges::max(drive()); }
