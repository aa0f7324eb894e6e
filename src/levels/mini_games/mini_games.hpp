#pragma once
// The games that levels can hold, by the names that their documents use.

#include <map>

#include "levels/mini_games/mini_game_base.hpp"

namespace levels {

class MiniGames {
 public:
  MiniGames();

  template <class T>
  void add(const std::string& script) {
    makers_[script] = [](const MiniGameParts& parts) -> std::shared_ptr<MiniGameBase> {
      return std::make_shared<T>(parts);
    };
  }
  /// Makes a game. Returns null, after a line in the log, when the level's host has no place for games. Throws for an
  /// unknown name.
  std::shared_ptr<MiniGameBase> create(const std::string& script, const MiniGameParts&) const;

 private:
  std::map<std::string, std::shared_ptr<MiniGameBase> (*)(const MiniGameParts&)> makers_;
};

// Each file of this folder adds its games with one of these.
void addBuildingGames(MiniGames&);
void addControlGames(MiniGames&);
void addTransportGames(MiniGames&);

}  // namespace levels
