#pragma once
// The rounds of hide-and-seek. There is one round with one character, two with two, and so on up to six characters.
//
//   hide → 800 ms → show → 3 to 7 s → close → 800 ms → search, poster by poster → 2 s → close → 500 ms → hide ...
//
// Only the context's timers and tweens move a round on, so a pause freezes it in any phase.

#include <vector>

#include "app/games/hide_and_seek/enemy_manager.hpp"
#include "app/games/hide_and_seek/scene.hpp"
#include "app/games/score_bar.hpp"

namespace app::hide_and_seek {

class GamePlay {
 public:
  /// Posters and flying points go into `tempGroup`.
  GamePlay(lib::Context&, Scene&, EnemyManager&, engine::Group& tempGroup, ScoreBar&);
  GamePlay(const GamePlay&) = delete;

  void start() { showCurrentRoundRole(); }
  /// The game's time runs only while this is true: from the first poster until the last hiding place is open.
  bool isSearching() const { return isSearching_; }

 private:
  /// A character of the round in its hiding place.
  struct Hider {
    const Enemy* enemy;
    Shelter* shelter;
    bool hasBeenHit = false;
  };

  /// Draws the characters of the next round and puts each into a closed hiding place.
  void createRoundRole();
  /// Begins a round: its characters show themselves for a while.
  void showCurrentRoundRole();
  /// Closes the hiding places, and begins the search.
  void hideRoundRole();
  /// Slides in the poster of the character with that index in the round.
  void createShowFrame(size_t wanted);
  /// Slides the poster out, and brings the next one if there is one.
  void hideShowFrame();
  /// Takes a tap on the hiding place that the poster asks for. Any other tap is left to the wall, which says no.
  bool touch(const Shelter&);
  /// Opens the hiding place of a character that was found, and gives the points.
  void showTheRoleToFound(Hider&);
  void endRound();
  bool isLastWanted() const { return roundIndex_ + 1 == round_.size(); }

  lib::Context& ctx_;
  Scene& scene_;
  EnemyManager& enemyMgr_;
  engine::Group& tempGroup_;
  ScoreBar& scoreBar_;

  size_t appearNum_ = 1;      // characters in the next round
  size_t roundNum_ = 0;       // rounds so far with that many
  std::vector<Hider> round_;  // in the order of their posters
  size_t roundIndex_ = 0;     // the index in `round_` of the one on the poster
  std::shared_ptr<LayoutNode> poster_;
  bool isLocked_ = true;  // taps on hiding places are refused
  bool isSearching_ = false;
};

}  // namespace app::hide_and_seek
