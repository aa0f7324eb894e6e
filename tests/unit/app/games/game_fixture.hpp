#pragma once
// The app in the game screen, with a work of the child's to play with.
//
//   struct TagTest : GameFixture {
//     TagTest() { open("game4"); }
//   };

#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "app/screens/screens.hpp"
#include "app/works/works.hpp"
#include "app_fixture.hpp"
#include "child.hpp"
#include "config/start.hpp"
#include "engine/audio/audio.hpp"
#include "engine/files/files.hpp"
#include "good_players.hpp"
#include "sample_work.hpp"

class GameFixture : public AppFixture {
 protected:
  template <class... Options>
  explicit GameFixture(Options... options) : AppFixture(options...) {
    config::startWith(app::SceneInfo::home().name);
    app::standIn<app::DrawParams>(app::SceneInfo::draw());
    finger.waitingFrame = 100;
    pass(200);
  }

  /// Makes these the list of the child's works, the oldest first.
  void listWorks(const std::vector<app::CharacterSource>& works) {
    engine::Json list = engine::Json::array();
    for (const auto& each : works) list.push_back({{"name", app::Work::at(each).name}});
    ASSERT_TRUE(run.files->write("saved.data", list.dump()));
  }
  /// Goes into the game behind the curtain, as from a list's page 3, and returns in the frame in which it starts.
  void open(const std::string& gameName) {
    app::Loading::start([&] { app::gotoScene(app::SceneInfo::game(3, work, gameName)); });
    waitForCurtain();
  }

  /// Opens the pause popup and waits until it takes touches.
  void pause() {
    tapOn("pause");
    pass(700);
  }
  /// Closes the pause popup and returns in the frame in which the game goes on.
  void goOn() {
    tapOn("play_pause/close");
    ASSERT_TRUE(waitUntil([this] { return !shown("play_pause"); }, 500));
  }
  /// Leaves through whichever popup is open, or else through the pause popup.
  void leave() {
    if (shown("entry")) {
      tapOn("entry/close");
      pass(400);
    }
    if (!shown("gameEnd") && !shown("play_pause")) pause();
    pass(700);  // the popup of a game that has just ended takes no touches yet
    tapOn(shown("gameEnd") ? "gameEnd/back" : shown("play_pause/home") ? "play_pause/home" : "play_pause/back");
    waitForCurtain();
  }

  int score() { return std::stoi(textOf("scoreBar/score")); }
  /// Returns the visible characters below the object of that name, or on the whole screen.
  std::vector<app::SpineMonster*> characters(const std::string& below = {}) {
    engine::DisplayObject* root = below.empty() ? run.stage.get() : shown(below);
    return root ? app::charactersIn(*root) : std::vector<app::SpineMonster*>{};
  }
  /// Returns the name of the animation that the character's body plays, or an empty text when it plays none.
  static std::string moveOf(const app::SpineMonster& character) {
    const auto* entry = character.spine().state.current(0);
    return entry && entry->animation ? entry->animation->name : "";
  }
  /// Counts the channels that play or are paused, the one of the common music aside.
  int soundsPlaying() const {
    int count = 0;
    for (int channel = 2; channel <= engine::Audio::channelCount; ++channel) count += run.audio->isActive(channel);
    return count;
  }

  Finger finger{run};
  app::CharacterSource work = sampleWork("5");  // what `open` passes; its character is named "sample5"
};
