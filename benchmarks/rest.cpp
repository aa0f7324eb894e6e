// What the app costs while it stands untouched, and nothing on the screen moves.

#include "app_bench.hpp"
#include "config/start.hpp"
#include "engine/time/timers.hpp"

namespace {

using app::SceneInfo;

/// Opens a scene and leaves it alone for a minute. Returns how many ms all threads together are busy in a second.
double busyAtRest(const SceneInfo& scene) {
  engine::Run run(bench::tablet());
  const lib::App app;
  config::startWith(SceneInfo::select().name);
  bench::saveSampleWorks({"1", "2", "3", "4", "5", "6"});
  app::gotoScene(scene);
  for (int tenths = 0; tenths < 600; ++tenths) run.frame(100);
  run.timers->start(1000, [&](engine::Timer&) { run.quit(); });
  return bench::wholeTime([&] { run.loop(); }, CLOCK_PROCESS_CPUTIME_ID);
}

}  // namespace

/// A free build, which waits for its first part.
FIGURE(rest_editor_ms, "ms") { return busyAtRest(SceneInfo::draw()); }

/// The list of courses or the gallery, whichever is busier.
FIGURE(rest_courses_ms, "ms") { return std::max(busyAtRest(SceneInfo::select()), busyAtRest(SceneInfo::gallery())); }
