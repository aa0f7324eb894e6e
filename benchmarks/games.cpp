// The mini-games: how soon they stand, and what a frame of play costs. Each figure is that of the worst game.

#include <algorithm>
#include <cmath>

#include "app/games/dancing/tempo_game.hpp"
#include "app_bench.hpp"
#include "config/start.hpp"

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

/// Whole games take thousands of frames, so they are played in a tiny window, whose frames are not rasterised.
const engine::RunOptions tinyWindow{.windowless = true, .width = 96, .height = 128, .seed = 1};

struct GameBench {
  explicit GameBench(const engine::RunOptions& options) : run(options) {
    config::startWith(app::SceneInfo::home().name);
    bench::saveSampleWorks({"1", "2", "3", "4"});
  }

  app::SceneInfo sceneOf(const std::string& game) const { return app::SceneInfo::game({}, work, game); }
  void open(const std::string& game) {
    app::gotoScene(sceneOf(game));
    bench::frame(run);
  }
  /// Plays until the completion popup has been open for a second, and returns the time of every frame.
  std::vector<double> play(const PlayedGame& game) {
    std::vector<double> times;
    open(game.name);
    for (int framesLeft = 60; framesLeft > 0;) {
      if (const auto* target = shown(game.targets[times.size() % game.targets.size()]))
        for (const auto phase : {engine::TouchPhase::began, engine::TouchPhase::ended})
          run.touches->finger(1, phase, target->contentBounds().centre());
      times.push_back(bench::timeOfFrame(run));
      if (shown("gameEnd")) --framesLeft;
    }
    return times;
  }
  const engine::DisplayObject* shown(const std::string& path) { return player::findVisible(*run.stage, path); }

  engine::Run run;
  lib::App app;
  const app::CharacterSource work = sampleWork("5");
};

/// Returns the largest value that `figure` makes of a game's frames. Each game is played only once for all figures.
double worstOfWholeGames(double (*figure)(std::vector<double> frameTimes)) {
  static const auto games = [] {
    std::vector<std::vector<double>> times;
    for (const PlayedGame& game : playedGames) times.push_back(GameBench(tinyWindow).play(game));
    return times;
  }();
  double worst = 0;
  for (const auto& frameTimes : games) worst = std::max(worst, figure(frameTimes));
  return worst;
}

}  // namespace

/// From the home screen to a game's first drawn frame, as it happens behind the closed curtain.
FIGURE(game_open_ms, "ms") {
  GameBench games(bench::tablet());
  const auto goHome = [] { app::gotoScene(app::SceneInfo::home()); };
  double worst = 0;
  for (const PlayedGame& game : playedGames)
    worst = std::max(worst, bench::openingTime(games.sceneOf(game.name), 7, goHome));
  return worst;
}

FIGURE(game_frame_ms, "ms") { return worstOfWholeGames(bench::median); }

FIGURE(game_worst_ms, "ms") {
  return worstOfWholeGames([](std::vector<double> frameTimes) { return std::ranges::max(frameTimes); });
}

/// The largest distance between a target's waking and its moment in the music, from a second after a hitch of 500 ms
/// on. A target is meant to wake 50 ms before its beat.
FIGURE(beat_error_ms, "ms") {
  GameBench games(tinyWindow);
  const auto beats = app::dancing::readBeats(games.app.shared<app::dancing::TempoGame::Songs>().current().tempoFile);
  Finger child(games.run);
  games.open("game2");
  child.waitFor("ready");
  double worst = 0;
  for (int hitches = 0; hitches < 8; ++hitches) {
    games.run.audio->pull(400);
    games.run.frame(100);  // the loop never reports a longer frame
    const double aSecondLater = games.run.now + 1000;
    child.waitUntil("a pause between targets", [&] { return games.run.now >= aSecondLater && !child.shown("ready"); });
    child.waitFor("ready");
    const double heard = games.run.audio->position(app::MiniGame::musicChannel).value();
    double nearest = INFINITY;
    for (const auto& beat : beats) nearest = std::min(nearest, std::abs(beat.time - 50 - heard));
    worst = std::max(worst, nearest);
  }
  return worst;
}
