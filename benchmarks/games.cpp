// The mini-games: how soon they stand, and what a frame of play costs. Each figure is that of the worst game.

#include <algorithm>
#include <cmath>

#include "app/games/dancing/tempo_game.hpp"
#include "app/lib/scene_helper.hpp"
#include "app/model/works.hpp"
#include "bench.hpp"
#include "config/start.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "lib/collections/data_manager.hpp"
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
    {"game2", {"ready", "add", "work-sample1", "work-sample2", "work-sample3", "work-sample4"}},
    {"game3", {"frame1", "frame2", "frame3", "frame4", "frame5", "doorback"}},
};

struct GameBench {
  explicit GameBench(const engine::RunOptions& options) : run(options) {
    config::startWith(app::SceneInfo::home().name);
    engine::Json friends;
    for (const char* key : {"1", "2", "3", "4"})
      friends.push_back({{"name", app::Work::at({player::sampleWork(key)}).name}});
    if (!lib::Data::save("saved.data", friends)) throw engine::Error("cannot list the works");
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

/// Whole games take thousands of frames, so each is played only once for both figures, in a tiny window.
double worstOfWholeGames(double (*figure)(std::vector<double> frameTimes)) {
  static const auto games = [] {
    const engine::RunOptions options{.windowless = true, .width = 96, .height = 128, .seed = 1};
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

/// The largest distance between a target's waking and its moment in the music, from a second after a hitch of 500 ms
/// on. A target is meant to wake 50 ms before its beat.
FIGURE(beat_error_ms, "ms") {
  GameBench games({.windowless = true, .width = 96, .height = 128, .seed = 1});
  const auto beats = app::dancing::readBeats(games.app.shared<app::dancing::TempoGame::Songs>().current().tempoFile);
  const auto playUntil = [&](const std::function<bool()>& condition) {
    for (const double end = games.run.now + 10'000; !condition(); games.run.frame())
      if (games.run.now > end) throw engine::Error("no target wakes");
  };
  games.open({"game2", {}});
  playUntil([&] { return games.shown("ready"); });
  double worst = 0;
  for (int hitches = 0; hitches < 8; ++hitches) {
    games.run.audio->pull(400);
    games.run.frame(100);  // all that the loop tells of a hitch
    const double aSecondLater = games.run.now + 1000;
    playUntil([&] { return games.run.now >= aSecondLater && !games.shown("ready"); });
    playUntil([&] { return games.shown("ready"); });
    const double heard = games.run.audio->position(app::MiniGame::musicChannel).value();
    double nearest = INFINITY;
    for (const auto& beat : beats) nearest = std::min(nearest, std::abs(beat.time - 50 - heard));
    worst = std::max(worst, nearest);
  }
  return worst;
}
