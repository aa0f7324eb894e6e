#pragma once
// Tempo dancing. For each beat of the song a face grows at one of twelve places beside the stage. A tap on it in time
// makes the dancers do the move of that place.

#include "app/games/dancing/beat_target.hpp"
#include "app/games/dancing/dance_game.hpp"

namespace app::dancing {

class TempoGame : public DanceGame {
 public:
  /// `app().shared` keeps one object of each type, so this type gives the game a cursor of its own.
  struct Songs : SongCursor {};

  explicit TempoGame(const GameSetup&);

 private:
  void onCreate() override;
  void onFrame(double delta) override;
  void onBeat(const Beat&) override;
  /// Returns a random place without a target, or null when all are taken.
  const TargetPlace* randomFreePlace() const;

  const BeatTarget::Pictures pictures_;
  std::shared_ptr<engine::Group> glowGroup_, tipsGroup_;
  std::vector<std::shared_ptr<BeatTarget>> targets_;
};

}  // namespace app::dancing
