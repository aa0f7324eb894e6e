#include "config/games.hpp"

#include "app/games/dancing/free_game.hpp"
#include "app/games/dancing/tempo_game.hpp"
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
      {"game2", "dancing", makeGame<app::dancing::TempoGame>},
      {"game3", "hide_and_seek", makeGame<app::hide_and_seek::HideAndSeek>},
      {"free_dancing", "dancing", makeGame<app::dancing::DancingGame>},  // no screen offers it
  };
}

}  // namespace config
