// What it costs to load a level, how that grows with its size, and what its frames cost.

#include "bench.hpp"
#include "config/start.hpp"
#include "engine/files/files.hpp"
#include "engine/graphics/texture.hpp"
#include "finger.hpp"
#include "levels/actions/actions.hpp"
#include "levels/level_scene.hpp"
#include "lib/app.hpp"
#include "player/scenes/scenes.hpp"

namespace {

/// Stands for the playground's own actions.
struct IdleAction : levels::Action {
  using Action::Action;
  void run() override {}
};

void replaceOnce(std::string& text, const std::string& old, const std::string& replacement) {
  text.replace(text.find(old), old.size(), replacement);
}

/// Makes levels of any size from a block of the playground, which has a dynamic body, a button trigger and a collision
/// trigger. The blocks stand in rows without touching, and each names the first one as its partner.
class BlockLevels {
 public:
  BlockLevels() {
    for (const std::string file : {"sprites/playground.png", "sprites/playground.sheet"}) write(file, read(file));
    options_.actions.add<IdleAction>("toss");
    options_.actions.add<IdleAction>("cheer");
    levels::addMotionActions(options_.actions);
  }

  void make(int count) {
    const std::string source = read("playground.pqms"), start = "<dict>\n<key>NodeType</key>";
    const size_t first = source.rfind(start, source.find("<string>block1</string>"));
    const std::string block = source.substr(first, source.find(start, first + 1) - first);
    std::string text = source.substr(0, source.find(start, source.find("MAIN_LAYER")));
    for (int i = 0; i < count; ++i) {
      std::string copy = block;
      replaceOnce(copy, "block1", "block" + std::to_string(i));
      replaceOnce(copy, "with=apple", "with=block0");
      replaceOnce(copy, "{900.0, 900.0}",
                  "{" + std::to_string(i % 50 * 150) + ", " + std::to_string(i / 50 * 150) + "}");
      text += copy;
    }
    write(std::to_string(count) + ".pqms", text + "</array>\n</dict>\n</array>\n</dict>\n");
  }

  /// Keeps the sheet's picture in memory. Otherwise every load decodes its 1760 x 1800 pixels anew.
  void holdPicture() { picture_ = run_.textures->load("blocks/sprites/playground.png", options_.directory); }

  /// Returns the time from the file to the first frame.
  double load(int count) {
    std::optional<levels::LevelScene> scene;
    const double time =
        bench::timeOfFrame(run_, [&] { scene.emplace(host_, *run_.stage, std::to_string(count), options_); });
    if (run_.physics->count() != count) throw engine::Error("Not all blocks have a body");
    return time;
  }

  /// Returns the time of a frame in which an action goes on for every block.
  double play(int count, const std::string& action) {
    levels::LevelScene scene(host_, *run_.stage, std::to_string(count), options_);
    for (const auto& block : scene.manager().allSprites()) scene.context().runActions(action, *block);
    return bench::frameTime(run_);
  }

 private:
  std::string read(const std::string& file) const {
    return run_.files->read("assets/levels/playground/" + file, engine::Directory::resource).value();
  }
  void write(const std::string& file, const std::string& text) {
    run_.files->makeDirP("blocks/sprites", options_.directory);
    if (!run_.files->write("blocks/" + file, text, options_.directory)) throw engine::Error("Cannot write " + file);
  }

  engine::Run run_{bench::tablet()};
  lib::App app_;
  lib::Context host_;
  engine::TextureRef picture_;
  levels::LevelSceneOptions options_{.loadPath = "blocks", .directory = engine::Directory::temporary};
};

double medianLoadTime(BlockLevels& levels) {
  levels.make(1000);
  return bench::medianOf(9, [&] { return levels.load(1000); });
}

/// One of the levels that children play, and a finger.
struct PlayedLevel {
  explicit PlayedLevel(const std::string& name) : run(bench::tablet()) {
    scenes::add(*run.scenes);
    config::startWith("levels", name);
    bench::frames(run, 60);
  }

  engine::Run run;
  lib::App app;
  Finger finger{run};
};

}  // namespace

/// A level of 1000 sprites with bodies and triggers, from its file to its first frame. Its picture is in memory.
FIGURE(level_load_ms, "ms") {
  BlockLevels levels;
  levels.holdPicture();
  return medianLoadTime(levels);
}

/// The same when a picture of three million pixels has to be decoded too.
FIGURE(level_load_with_picture_ms, "ms") {
  BlockLevels levels;
  return medianLoadTime(levels);
}

/// The time for 2000 sprites as a multiple of that for 1000, without the picture. On a busy machine it scatters widely.
/// Before you hunt a slow algorithm, count the instructions of `bench::time` with callgrind: they should double.
FIGURE(level_growth, "times") {
  BlockLevels levels;
  levels.holdPicture();
  levels.make(1000);
  levels.make(2000);
  return bench::medianOf(9, [&] {
    const double large = levels.load(2000);
    return large / levels.load(1000);
  });
}

/// A frame in which 200 bodies swing by the action "move_left_right".
FIGURE(level_actions_200_ms, "ms") {
  BlockLevels levels;
  levels.make(200);
  return levels.play(200, "move_left_right,speed=4");
}

/// How often 300 frames of the garden allocate memory while everything in it moves.
FIGURE(level_garden_allocations, "times") {
  PlayedLevel garden("garden");
  bench::frames(garden.run, 120);  // the first mole comes up
  return double(bench::allocations([&] { bench::frames(garden.run, 300); }));
}

/// The longest frame while a finger plays with everything in the workshop.
FIGURE(level_worst_ms, "ms") {
  PlayedLevel workshop("workshop");
  double longest = 0;
  Finger& finger = workshop.finger;
  finger.frame = [&](double) { longest = std::max(longest, bench::timeOfFrame(workshop.run)); };
  using enum engine::TouchPhase;
  for (const char* toy : {"cat", "button", "head", "gear2", "cutter", "magnet", "sack", "stop", "go", "chest"}) {
    const engine::Point from = player::boxOnScreen(finger.find(toy)).centre(), way = engine::Point{768, 700} - from;
    finger.touch(began, from);
    for (int i = 1; i <= 30; ++i) finger.touch(moved, from + way * (i / 30.0));
    finger.touch(ended, from + way);
    finger.waitFrames(20);
  }
  return longest;
}
