#pragma once
// The base of the games that the game screen hosts. It lays out what they all have, from the bottom up: `bkgGroup`,
// `mainGroup`, the button "pause", and the hidden completion popup. Whatever a game adds to `container` lies above
// these.
//
//   class Tag : public MiniGame {
//     using MiniGame::MiniGame;
//     void onCreate() override { runner_ = spawnCharacter(context, *mainGroup, character); }
//     void onStart() override { playMusic("game_tag_bg"); }
//     void onFrame(double delta) override { if (caught(delta)) finish(); }
//   };
//
// A line in `config/games.cpp` makes it known.

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/character/game_character.hpp"
#include "app/games/base_game.hpp"
#include "app/games/game_complete.hpp"
#include "app/layout/psd_ui_manager.hpp"
#include "lib/sound/sound_set.hpp"

namespace app {

/// What the game screen gives a game.
struct GameSetup {
  engine::Group& container;
  /// The layout "game_buttons". The screen wires "pause", and "add" is hidden until a game shows it.
  const PsdUiManager& uiMgr;
  CharacterSource character;  // the child's work
  CardExits exits;
};

class MiniGame : public BaseGame {
 public:
  /// The key of every sound of a game contains this text; that of its music need not.
  static constexpr const char* soundSet = "game";
  static constexpr int musicChannel = 2;
  static constexpr double musicFadeInTime = 2000;  // ms

  explicit MiniGame(const GameSetup&);

  /// These steer the music alone, while the game goes on. The end of a pause of the whole game resumes the music too.
  void pauseBg();
  void resumeBg();
  /// Moves the music to a place, in ms from its start.
  void seekBg(double time);

 protected:
  /// Ends the play: the game pauses for good, and the completion popup opens.
  void finish();
  /// Fades the music in on its channel, where it pauses and ends with the game; `loops` -1 repeats it for ever.
  /// `onPlayedOut` is called only when it has played to its end. Returns null when the sound cannot be played.
  lib::SoundControllerRef playMusic(const std::string& key, int loops = -1, std::function<void()> onPlayedOut = {});

  const CharacterSource character;
  const PsdUiManager uiMgr;
  const std::shared_ptr<engine::Group> bkgGroup, mainGroup;

 private:
  std::shared_ptr<GameComplete> gameEnd_;
  std::optional<lib::SoundSet> music_;  // keeps it loaded
};

/// A row of the table of games.
struct GameInfo {
  std::string name;  // what the entry popup asks for, such as "game1"
  std::function<std::unique_ptr<MiniGame>(const GameSetup&)> make;
  bool isDance = false;  // no snow falls in a dance game
};
using GameTable = std::vector<GameInfo>;

/// Returns the game of that name. Throws when the table has none.
const GameInfo& findGame(const GameTable&, const std::string& name);

/// Fades the common music out and builds a game, ready for `start`. If that throws, the container is left empty.
std::unique_ptr<MiniGame> createGame(const GameInfo&, const GameSetup&);

}  // namespace app
