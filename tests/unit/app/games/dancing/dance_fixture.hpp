#pragma once
// The game screen with what the tests of the dance games and of their picker need.

#include <array>

#include "app/games/dancing/free_game.hpp"
#include "app/games/dancing/tempo_game.hpp"
#include "app/games/game_fixture.hpp"
#include "lib/sound/sound_list.hpp"

struct DanceFixture : GameFixture {
  void openPicker() {
    tapOn("add");
    pass(300);
  }
  /// Picks the work of that name, and returns while the picker is still closing.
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
  /// Returns the ms of the song that have been heard.
  double heard() { return run.audio->position(app::MiniGame::musicChannel).value(); }
  std::vector<app::SpineMonster*> dancers() { return characters("playGroup"); }
};
