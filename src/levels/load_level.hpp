#pragma once
// Loads level documents by name.
//
//   const auto folder = Level::levelPath("assets/levels/garden");
//   manager.addLoader(Level::loadLevel("garden", folder, {.isPhysics = true, .startAllPaths = true}));

#include "levels/loader.hpp"

namespace levels {

struct LevelPathOptions {
  std::string spritesPath = {};  // when empty, the folder "sprites" in the levels' folder
  bool dynamicLoad = false;      // see `QuillmapSettings`
  engine::Directory directory = engine::Directory::resource;
};

struct LoadOptions {
  engine::Point offset = {};  // moves all sprites, but only together with `isPhysics`
  bool isPhysics = false;     // gives the sprites their bodies and joints; the physics world must run
  bool startAllPaths = false;
};

struct Level {
  /// Returns the settings for levels that lie in a folder.
  static QuillmapSettings levelPath(const std::string& path, const LevelPathOptions& = {});
  /// Builds the nodes of the document "<name>.pqms", without background, parallax nodes or boundaries. Throws, naming
  /// the file, when it is missing or damaged or its main layer is not named "MAIN_LAYER"; nothing is left behind then.
  static LevelRef loadLevel(const std::string& name, const QuillmapSettings&, const LoadOptions& = {});
};

}  // namespace levels
