// The first screen: how soon it stands, and what it costs.

#include <algorithm>

#include "app/lib/scene_helper.hpp"
#include "app/ui/status/loading.hpp"
#include "bench.hpp"
#include "config/start.hpp"
#include "lib/app.hpp"

namespace {

struct DancingHome {
  DancingHome() {
    config::start();
    for (int i = 0; i < 120; ++i) bench::frame(run);
  }
  engine::Run run{bench::tablet()};
  lib::App app;
};

}  // namespace

/// The player's clock makes the logo's 100 ms pass without waiting.
FIGURE(start_home_ms, "ms") { return bench::timeToPicture("wait 117\nscene app.ui.scene_home\n"); }

FIGURE(home_frame_ms, "ms") {
  DancingHome home;
  return bench::frameTime(home.run, {}, 300);
}

/// Of closing and of opening; the scene is built between the two, while nothing moves.
FIGURE(curtain_worst_ms, "ms") {
  DancingHome home;
  double worst = 0;
  const auto playUntil = [&](const bench::Work& begin, const bool& done) {
    worst = std::max(worst, bench::time([&] { begin(), bench::frame(home.run); }));
    while (!done) worst = std::max(worst, bench::time([&] { bench::frame(home.run); }));
  };
  for (int trip = 0; trip < 5; ++trip) {
    bool closed = false, open = false;
    playUntil([&] { app::Loading::start([&] { closed = true; }); }, closed);
    app::gotoScene(app::SceneInfo::home());
    playUntil([&] { app::Loading::destroy([&] { open = true; }); }, open);
  }
  return worst;
}

/// Behind the closed curtain, the driver's time included.
FIGURE(home_create_ms, "ms") {
  DancingHome home;
  std::vector<double> times;
  for (int i = 0; i < 9; ++i) {
    app::gotoScene(app::SceneInfo::select());
    times.push_back(bench::wallTime([&] { app::gotoScene(app::SceneInfo::home()), bench::frame(home.run); }));
  }
  return bench::median(times);
}
