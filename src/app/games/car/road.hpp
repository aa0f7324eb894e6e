#pragma once
// Which level documents a road is made of, and how they are laid end to end.
//
//   levels::LevelScene road(context, *playGroup, roadOptions());
//   addRoad(road, 7);     // "levelstart", "level7", "levelend"
//   ...                   // a car and whatever else the triggers need
//   road.begin();
//
// A piece's ground is its batch "road". What lies below it in the document stands behind the road, and the rest in
// front. The sprites with the manager's tags `start` and `goal` tell where the car begins and where the road ends.

#include <string>
#include <vector>

#include "levels/level_scene.hpp"

namespace app {

/// The levels from this one on are made of two random pieces.
constexpr int firstRandomLevel = 30;

/// The world of the car game: a car of a few metres, and a gravity that lets it feel light and quick.
levels::LevelSceneOptions roadOptions();

/// Returns the names of a road's documents, in their order.
std::vector<std::string> roadPieces(int levelID);
/// Loads them. Each begins 20 units before the right edge of the one before.
void addRoad(levels::LevelScene&, int levelID);

/// Shows something built of bricks, "layout1" and so on in assets/levels/bricks. It has no physics.
levels::LevelRef loadBricksLayout(engine::Group& parent, int layoutID);

/// Returns `count` different random numbers between the two, both included, none of which is in `except`. Throws when
/// there are not so many.
std::vector<int> randomSomeUnique(int from, int to, int count, const std::vector<int>& except = {});

}  // namespace app
