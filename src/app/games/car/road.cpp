#include "app/games/car/road.hpp"

#include <algorithm>

#include "app/games/car/car_rig.hpp"
#include "app/games/level_actions.hpp"
#include "engine/core/calls.hpp"
#include "engine/run.hpp"
#include "levels/load_level.hpp"
#include "lib/app.hpp"
#include "lib/text/split.hpp"

namespace app {

levels::LevelSceneOptions roadOptions() {
  const auto& game = lib::app().config.game;
  return {.name = "car",
          .loadPath = lib::app().config.roadFolder(),
          .gravity = {0, 4.9 / RATE / game.sceneScale / game.carScale},
          .unitsPerMetre = 60,
          .actions = levelActions()};
}

std::vector<std::string> roadPieces(int levelID) {
  constexpr int randomPieces = 20;
  const auto numbers = levelID < firstRandomLevel ? std::vector{levelID} : randomSomeUnique(1, randomPieces, 2);
  std::vector<std::string> pieces{"levelstart"};
  for (const int number : numbers) pieces.push_back("level" + std::to_string(number));
  pieces.emplace_back("levelend");
  return pieces;
}

void addRoad(levels::LevelScene& road, int levelID) {
  constexpr double overlap = 20;
  road.manager().findsFirst = true;
  double x = 0;
  for (const std::string& piece : roadPieces(levelID)) x = road.add(piece, {x, 0}, "road") - overlap;
  lib::app().log.debug("The road ends at " + lib::numberText(x));
}

levels::LevelRef loadBricksLayout(engine::Group& parent, int layoutID) {
  const auto bricks = levels::Level::levelPath("assets/levels/bricks");
  auto layout = levels::Level::loadLevel("layout" + std::to_string(layoutID), bricks);
  parent.insert(layout->layer);
  return layout;
}

std::vector<int> randomSomeUnique(int from, int to, int count, const std::vector<int>& except) {
  std::vector<int> numbers;
  for (int number = from; number <= to; ++number)
    if (std::ranges::find(except, number) == except.end()) numbers.push_back(number);
  if (count > std::ssize(numbers)) throw engine::Error("There are too few numbers to choose from");
  std::ranges::shuffle(numbers, engine::run().random);
  numbers.resize(count);
  return numbers;
}

}  // namespace app
