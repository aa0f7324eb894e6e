#pragma once
// The table of the mini-games.

#include "app/games/mini_game.hpp"

namespace config {

app::GameTable gameTable();

}  // namespace config
