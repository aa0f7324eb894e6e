// The first screen: how soon it stands, and what it costs.

#include <algorithm>

#include "app/screens/loading.hpp"
#include "app_bench.hpp"
#include "config/start.hpp"

namespace {

struct DancingHome {
  DancingHome() {
    config::start();
    bench::frames(run, 120);
  }
  engine::Run run{bench::tablet()};
  lib::App app;
};

}  // namespace

/// From the start of the process to the home screen. The player's clock makes the logo's 100 ms pass without waiting.
FIGURE(start_home_ms, "ms") { return bench::timeToPicture("wait 117\nscene app.ui.scene_home\n"); }

FIGURE(home_frame_ms, "ms") {
  DancingHome home;
  return bench::frameTime(home.run, {}, 300);
}

/// The longest frame while the curtain closes or opens. The scene is built between the two, while nothing moves.
FIGURE(curtain_worst_ms, "ms") {
  DancingHome home;
  double worst = 0;
  const auto playUntil = [&](const bench::Work& begin, const bool& done) {
    worst = std::max(worst, bench::timeOfFrame(home.run, begin));
    while (!done) worst = std::max(worst, bench::timeOfFrame(home.run));
  };
  for (int trip = 0; trip < 5; ++trip) {
    bool closed = false, open = false;
    playUntil([&] { app::Loading::start([&] { closed = true; }); }, closed);
    app::gotoScene(app::SceneInfo::home());
    playUntil([&] { app::Loading::destroy([&] { open = true; }); }, open);
  }
  return worst;
}

/// From the courses to the home screen's first drawn frame, as it happens behind the closed curtain.
FIGURE(home_create_ms, "ms") {
  DancingHome home;
  return bench::openingTime(app::SceneInfo::home(), 9, [] { app::gotoScene(app::SceneInfo::select()); });
}
