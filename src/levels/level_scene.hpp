#pragma once
// A level at play: its physics world, its nodes and its triggers. This is all that a game needs of the level runtime.
//
//   levels::LevelScene level(context, *view, "level_shoot03", {.name = "shoot", .actions = app::levelActions()});
//   for (const auto& shelter : level.spritesWithTag(1)) ...
//
// A host with several documents, or with something of its own that the triggers need, opens the level step by step:
//
//   levels::LevelScene road(context, *view, {.name = "car", .loadPath = "assets/levels/road"});
//   for (const auto& piece : pieces) x = road.add(piece, {x, 0}, "road");
//   road.context().provide(camera);
//   road.begin();
//
// Levels can stand inside each other, like a panel with controls in a level. Everything freezes while the host is
// paused, and destroying the scene ends what it has started, but nothing else.
//
// Which way is up, and round:
//
//   positions, offsets, anchors, paths    y downwards, as everywhere in the app
//   polygons of fixtures, gravity         y upwards in the document, turned over when it is read
//   angles                                clockwise
//   the speed of a joint's motor          anticlockwise in the document, clockwise in `engine::Joint`
//   the limits of a piston                twice as far apart in the document as they are

#include "levels/triggers/parser.hpp"

namespace levels {

struct LevelSceneOptions {
  std::string name = {};  // the name of the game, see `LevelActionContext::name`
  std::string loadPath = "assets/levels/scene";
  std::string spritesPath = {};  // when empty, the folder "sprites" in `loadPath`
  engine::Directory directory = engine::Directory::resource;
  /// Gives the sprites their bodies, in a world of their own. If a world runs already, they join that one and leave it
  /// running.
  bool isPhysicsWorld = true;
  engine::Point gravity = {0, 11};  // m/s²
  double unitsPerMetre = 128;
  bool startAllPaths = true;   // without it, sprites wait where they are until an action puts them on their paths
  ActionManager actions = {};  // the actions that the level's triggers may use
};

class LevelScene {
 public:
  /// Makes a scene without nodes.
  LevelScene(lib::Context& host, engine::Group& parent, LevelSceneOptions);
  /// Makes a scene, adds one level to it and begins it. Throws when the document is missing or damaged or a trigger
  /// holds a mistake, and then leaves nothing behind.
  LevelScene(lib::Context& host, engine::Group& parent, const std::string& levelName, LevelSceneOptions = {});

  /// Loads "<levelName>.pqms" with all its sprites moved by an offset, gives them their bodies and starts their paths.
  /// The level is sorted around the batch `groundName`, see `LoaderManager`. Returns its right edge in the coordinates
  /// of the parent.
  double add(const std::string& levelName, engine::Point offset = {}, const std::string& groundName = "kuai");
  /// Sets up the triggers of all added levels and runs their load triggers. If the host has provided a `TriggerCar`, it
  /// fires the car triggers from now on. The scene may be gone afterwards, if a load trigger ends it.
  void begin();

  /// Returns the sprites with that tag, in the document's order.
  Objects spritesWithTag(int tag) const;
  /// Returns the first level that was added.
  QuillmapLoader& level() const { return *manager_.loaders().front(); }
  LoaderManager& manager() { return manager_; }
  LevelActionContext& context() { return context_; }

 private:
  /// Runs a physics world for as long as it exists, unless one runs already.
  class World {
   public:
    World(engine::Point gravity, double unitsPerMetre);
    ~World();
    void setPaused(bool) const;

   private:
    const bool isOurs_;
  };
  void setPaused(bool);

  // The members are destroyed in reverse order: the triggers, then the nodes, then the world.
  const QuillmapSettings settings_;
  const bool startAllPaths_;
  std::unique_ptr<World> world_;
  LoaderManager manager_;
  LevelActionContext context_;
  Parser parser_;
};

}  // namespace levels
