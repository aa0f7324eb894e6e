// The mini-games: how soon they stand, and what a frame of play costs. Each figure is that of the worst game.

#include <algorithm>

#include "app/lib/scene_helper.hpp"
#include "bench.hpp"
#include "config/start.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "player/find.hpp"
#include "player/sample_work.hpp"

namespace {

/// A game, and the objects that a restless finger taps in turn, one in each frame, whenever they are on the screen.
struct PlayedGame {
  std::string name;
  std::vector<std::string> targets;
};
const PlayedGame playedGames[] = {
    {"game1", {"sample5"}},
    {"game3", {"frame1", "frame2", "frame3", "frame4", "frame5", "doorback"}},
};

struct GameBench {
  explicit GameBench(const engine::RunOptions& options) : run(options) {
    config::startWith(app::SceneInfo::home().name);
  }

  void open(const PlayedGame& game) {
    app::gotoScene(app::SceneInfo::game({}, work, game.name));
    bench::frame(run);
  }
  /// Plays until the completion popup has been open for a second, and returns the time of every frame.
  std::vector<double> play(const PlayedGame& game) {
    std::vector<double> times;
    open(game);
    for (int framesLeft = 60; framesLeft > 0; framesLeft -= shown("gameEnd") ? 1 : 0) {
      if (const auto* target = shown(game.targets[times.size() % game.targets.size()]))
        for (const auto phase : {engine::TouchPhase::began, engine::TouchPhase::ended})
          run.touches->finger(1, phase, target->contentBounds().centre());
      times.push_back(bench::time([this] { bench::frame(run); }));
    }
    return times;
  }
  const engine::DisplayObject* shown(const std::string& path) { return player::findVisible(*run.stage, path); }

  engine::Run run;
  lib::App app;
  const std::string work = player::sampleWork("5");
};

/// Whole games take thousands of frames, so each is played only once for both figures, and is not rasterised.
double worstOfWholeGames(double (*figure)(std::vector<double> frameTimes)) {
  static const auto games = [] {
    const engine::RunOptions options{.windowless = true, .seed = 1};
    std::vector<std::vector<double>> times;
    for (const PlayedGame& game : playedGames) times.push_back(GameBench(options).play(game));
    return times;
  }();
  double worst = 0;
  for (const auto& frameTimes : games) worst = std::max(worst, figure(frameTimes));
  return worst;
}

}  // namespace

/// From the home screen, behind the closed curtain, the driver's time included.
FIGURE(game_open_ms, "ms") {
  GameBench games(bench::tablet());
  double worst = 0;
  for (const PlayedGame& game : playedGames) {
    std::vector<double> times;
    for (int i = 0; i < 7; ++i) {
      app::gotoScene(app::SceneInfo::home());
      times.push_back(bench::wallTime([&] { games.open(game); }));
    }
    worst = std::max(worst, bench::median(times));
  }
  return worst;
}

FIGURE(game_frame_ms, "ms") { return worstOfWholeGames(bench::median); }

FIGURE(game_worst_ms, "ms") {
  return worstOfWholeGames([](std::vector<double> frameTimes) { return std::ranges::max(frameTimes); });
}
