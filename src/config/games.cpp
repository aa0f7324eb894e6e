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
      {.name = "game1", .make = makeGame<app::hide_and_shoot::ShootGame>},
      {.name = "game2", .make = makeGame<app::dancing::TempoGame>, .isDance = true},
      {.name = "game3", .make = makeGame<app::hide_and_seek::HideAndSeek>},
      {.name = "free_dancing", .make = makeGame<app::dancing::DancingGame>, .isDance = true},  // no screen offers it
  };
}

}  // namespace config
