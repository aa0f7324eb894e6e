#pragma once
// The game screen with what the tests of the dance games and of their picker need.

#include <array>
#include <nlohmann/json.hpp>

#include "app/games/dancing/free_game.hpp"
#include "app/games/dancing/tempo_game.hpp"
#include "game_fixture.hpp"
#include "lib/media/sound_list.hpp"

struct DanceFixture : GameFixture {
  static constexpr int songChannel = 2;

  /// Makes these data paths the list of the child's works, the oldest first.
  void listWorks(const std::vector<std::string>& dataPaths) {
    engine::Json list = engine::Json::array();
    for (const std::string& path : dataPaths) list.push_back({{"name", path.substr(5, path.size() - 6)}});
    ASSERT_TRUE(run.files->write("saved.data", list.dump()));
  }
  void openPicker() {
    tapOn("add");
    pass(300);
  }
  /// Returns while the picker is closing.
  void addDancer(const std::string& name) {
    ASSERT_TRUE(waitUntil([this] { return !shown("galleryMgr"); }, 500));
    openPicker();
    tapOn("work-" + name);
  }
  /// Opens the game with that song, such as "1" or "9".
  void openWithSong(const std::string& gameName, const std::string& song) {
    using namespace app::dancing;
    for (SongCursor* cursor :
         std::array<SongCursor*, 2>{&app.shared<TempoGame::Songs>(), &app.shared<DancingGame::Songs>()})
      while (cursor->current().soundKey != "game_bg" + song) cursor->advance();
    open(gameName);
    ASSERT_TRUE(app.sounds->isPlaying("game_bg" + song));
  }
  /// The ms of the song that have been heard.
  double heard() { return run.audio->position(songChannel).value(); }
  std::vector<app::SpineMonster*> dancers() { return characters("playGroup"); }
};
