#include "config/games.hpp"

#include "app/games/hide_and_seek/game.hpp"
#include "app/games/hide_and_shoot/game.hpp"

namespace config {
namespace {

template <class Game>
std::unique_ptr<app::MiniGame> makeGame(const app::GameSetup& setup) {
  return std::make_unique<Game>(setup);
}

}  // namespace

app::GameTable gameTable() {
  return {
      {"game1", "hide_and_shoot", makeGame<app::hide_and_shoot::ShootGame>},
      {"game3", "hide_and_seek", makeGame<app::hide_and_seek::HideAndSeek>},
  };
}

}  // namespace config
