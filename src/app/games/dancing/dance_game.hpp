#pragma once
// What tempo dancing and free dancing have in common. A song plays once, and its end is the end of the game. The button
// "add" calls more of the child's works onto the stage. A subclass only says how the child asks for moves.
//
// The "beat run" lasts from the start until only the song's last beat is left to announce. During it the background
// turns, beats are announced and moves are danced; after it the dancers idle until the song is over.

#include <optional>

#include "app/games/background_manager.hpp"
#include "app/games/dancing/dancer_manager.hpp"
#include "app/games/dancing/song.hpp"
#include "app/games/mini_game.hpp"

namespace app::dancing {

class DanceGame : public MiniGame {
 protected:
  /// A beat is announced this many ms before it is heard.
  static constexpr double leadTime = 900;

  /// Plays the cursor's song, and advances the cursor when the song starts.
  DanceGame(const GameSetup&, SongCursor&, Transition);

  void onCreate() override;
  void onFrame(double delta) override;
  /// Announces a beat, `leadTime` ahead or as soon after that as a frame comes.
  virtual void onBeat(const Beat&) {}

  /// The dancers begin the move in the next frame of play. Of several requests before it, the last one counts.
  void requestMove(lib::Gesture gesture) { requestedMove_ = gesture; }
  /// Returns the ms of the song that have been heard.
  double songTime() const { return clock_.time(); }

 private:
  void onStart() override;
  void onExit() override { pickerContext_.end(); }

  void addPicker();
  void stepBeatRun(double delta);

  SongCursor& cursor_;
  const Transition transition_;
  const std::vector<Beat> beats_;
  std::optional<BackgroundManager> bkgMgr_;
  std::optional<DancerManager> dancerMgr_;
  /// This context never pauses: the picker is still closing when the game goes on, and must not freeze over the screen.
  lib::Context pickerContext_;

  lib::SoundControllerRef song_;  // null when it cannot be played
  SongClock clock_;
  bool inBeatRun_ = true;
  size_t upcomingBeat_ = 0;
  std::optional<lib::Gesture> requestedMove_;
};

}  // namespace app::dancing
