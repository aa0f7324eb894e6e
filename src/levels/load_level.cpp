/*
 * Builds a level's nodes in a shared loader and then, as the options ask, starts its paths before
 * it moves the sprites and gives them bodies.
 */
#include "levels/load_level.hpp"

#include "engine/core/calls.hpp"

namespace levels {

QuillmapSettings Level::levelPath(const std::string& path, const LevelPathOptions& options) {
  return {.levelsSubfolder = path,
          .imagesSubfolder = options.spritesPath.empty() ? path + "/sprites" : options.spritesPath,
          .resourceDir = options.directory,
          .dynamicLoad = options.dynamicLoad};
}

LevelRef Level::loadLevel(const std::string& name, const QuillmapSettings& settings, const LoadOptions& options) {
  const auto level = std::make_shared<QuillmapLoader>(name + ".pqms", settings);
  level->createAllNodes();
  // With several top layers this tests the last one. The throw drops `level`, whose destructor
  // then removes what was built.
  if (qmNode(*level->layer).qmUniqueName != "MAIN_LAYER")
    throw engine::Error("Cannot load level " + level->levelName + ": it has no MAIN_LAYER");
  if (options.startAllPaths) level->startAllPaths();
  if (options.isPhysics) level->addPhysics(options.offset);
  return level;
}

}  // namespace levels
