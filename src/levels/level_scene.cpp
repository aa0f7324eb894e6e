#include "levels/level_scene.hpp"

#include "engine/run.hpp"
#include "levels/load_level.hpp"

namespace levels {

LevelScene::World::World() {
  constexpr engine::Point gravity{0, 11};  // m/s²
  constexpr double unitsPerMetre = 128;
  engine::run().physics->start(gravity, unitsPerMetre);
}

LevelScene::World::~World() { engine::run().physics->stop(); }

LevelScene::LevelScene(lib::Context& host, engine::Group& parent, const std::string& levelName,
                       LevelSceneOptions options)
    : world_(options.isPhysicsWorld ? std::make_unique<World>() : nullptr),
      manager_(parent),
      context_(host, manager_, parent, std::move(options.actions)),
      parser_(context_) {
  context_.name = options.name;
  Level::setLevelPath(options.loadPath, {.directory = options.directory});
  manager_.addLoader(Level::loadLevel(levelName, {.isPhysics = options.isPhysicsWorld, .startAllPaths = true}));
  parser_.parseAndRegister(manager_.allSprites());
  context_.own(host.onPauseChanged([this](bool paused) { setPaused(paused); }));
  if (host.paused()) setPaused(true);
}

void LevelScene::setPaused(bool paused) {
  if (world_) engine::run().physics->setPaused(paused);
  manager_.setPaused(paused);
}

Objects LevelScene::spritesWithTag(int tag) const {
  Objects tagged = manager_.allSprites();
  std::erase_if(tagged, [&](auto& sprite) { return sprite->removed() || qmNode(*sprite).qmTag != tag; });
  return tagged;
}

}  // namespace levels
