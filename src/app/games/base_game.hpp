#pragma once
// The life of a game, and the order of its steps.
//
//   create() → start() → any number of pauses → exit()
//
// A game hands its `context` to everything that it builds, so all its timers and tweens pause and end with it. So do
// the sounds of its sound set. The context emits the signals "game_create", "game_start", "game_suspend", "game_pause",
// "game_resume" and "game_exit". The games that a child's character plays derive from `MiniGame`.

#include <string>

#include "engine/display/object.hpp"
#include "lib/context.hpp"
#include "lib/sound/sound_set.hpp"

namespace app {

using GameContext = lib::Context;

class BaseGame {
 public:
  /// The game draws into `container`. Every dynamic sound whose key contains `soundSet` stays loaded while it lives.
  BaseGame(engine::Group& container, std::string soundSet);
  virtual ~BaseGame() = default;

  /// Builds the display. If it throws, the owner still calls `exit`.
  void create();
  /// Begins the play. From now on the game also pauses while the application is suspended.
  void start();
  /// Stops the game's sounds, timers, tweens and listeners for good. The owner then empties the container, and only
  /// after that destroys the game: what is in the container may refer to the context.
  void exit();

  /// Pausing a paused game does nothing, so whatever was started during the pause keeps running.
  void pause();
  void resume();
  bool isPaused() const { return context.paused(); }

  /// Pauses the game behind a popup. This pause outlasts a suspend: only `manualResume` ends it.
  void manualPause();
  void manualResume();
  bool isManualPaused() const { return isManualPaused_; }

  GameContext context;

 protected:
  virtual void onCreate() = 0;
  virtual void onStart() {}
  /// Called in every frame of play with the ms since the frame before; not before the start and not during a pause.
  virtual void onFrame(double /*delta*/) {}
  /// These two freeze and thaw what the context does not cover.
  virtual void onPause() {}
  virtual void onResume() {}
  /// Called after the context has ended, while the display still stands. It also follows an `onCreate` that threw.
  virtual void onExit() {}

  virtual void onSystemSuspend();
  virtual void onSystemResume();

  engine::Group& container;

 private:
  lib::SoundSet sounds_;
  engine::ScopedSubscription frames_, systemEvents_;
  bool isManualPaused_ = false;
};

}  // namespace app
