#pragma once
// A level at play: its physics world, its nodes and its triggers. This is all that a game needs of the level runtime.
//
//   levels::LevelScene level(context, *view, "level_shoot03", {.name = "shoot"});
//   for (const auto& shelter : level.spritesWithTag(1)) ...
//
// The world, the paths and the animations freeze while the host is paused. Destroying the scene takes everything down
// and cancels all of the host's timers and tweens.

#include "levels/triggers/parser.hpp"

namespace levels {

struct LevelSceneOptions {
  std::string name = {};  // the name of the game, see `LevelActionContext::name`
  std::string loadPath = "assets/levels/scene";
  engine::Directory directory = engine::Directory::resource;
  bool isPhysicsWorld = true;  // runs a world of 128 units to the metre with a gravity of 11 m/s² downwards
  ActionManager actions = {};  // the actions that the level's triggers may use
};

class LevelScene {
 public:
  /// Loads "<levelName>.pqms" on top of `parent`, starts its paths and runs its load triggers. Throws when the document
  /// is missing or damaged or a trigger holds a mistake, and then leaves nothing behind. The host must outlive the
  /// scene.
  LevelScene(lib::Context& host, engine::Group& parent, const std::string& levelName, LevelSceneOptions = {});

  /// Returns the sprites with that tag, in the document's order.
  Objects spritesWithTag(int tag) const;
  QuillmapLoader& level() const { return *manager_.loaders().front(); }
  LevelActionContext& context() { return context_; }

 private:
  /// Runs the physics world for as long as it exists.
  struct World {
    World();
    ~World();
  };
  void setPaused(bool);

  // The members are destroyed in reverse order: the triggers, then the nodes, then the world.
  std::unique_ptr<World> world_;
  LoaderManager manager_;
  LevelActionContext context_;
  Parser parser_;
};

}  // namespace levels
