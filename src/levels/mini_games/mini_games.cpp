#include "levels/mini_games/mini_games.hpp"

#include "engine/core/calls.hpp"
#include "lib/app.hpp"

namespace levels {

MiniGames::MiniGames() {
  add<MiniGameBase>("base");
  addBuildingGames(*this);
  addControlGames(*this);
  addTransportGames(*this);
}

std::shared_ptr<MiniGameBase> MiniGames::create(const std::string& script, const MiniGameParts& parts) const {
  const auto maker = makers_.find(script);
  if (maker == makers_.end()) throw engine::Error("There is no mini-game \"" + script + "\"");
  const auto* groups = parts.ctx.service<HostGroups>();
  if (groups && groups->miniGameGroup) return maker->second(parts);
  lib::app().log.error("The mini-game " + script + " needs a miniGameGroup, which this level's host does not provide");
  return nullptr;
}

}  // namespace levels
