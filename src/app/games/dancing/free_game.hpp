#pragma once
// Free dancing. A stroke anywhere on the screen makes the dancers move in its direction, and a circle makes them turn.
// No screen offers this game; the player opens it with "--scene free_dancing".

#include "app/games/dancing/dance_game.hpp"

namespace app::dancing {

class DancingGame : public DanceGame {
 public:
  /// `app().shared` keeps one object of each type, so this type gives the game a cursor of its own.
  struct Songs : SongCursor {};

  explicit DancingGame(const GameSetup&);

 private:
  void onCreate() override;
};

}  // namespace app::dancing
