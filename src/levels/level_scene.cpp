#include "levels/level_scene.hpp"

#include "engine/run.hpp"
#include "levels/load_level.hpp"

namespace levels {

LevelScene::World::World(engine::Point gravity, double unitsPerMetre) : isOurs_(!engine::run().physics->running()) {
  if (isOurs_) engine::run().physics->start(gravity, unitsPerMetre);
}

LevelScene::World::~World() {
  if (isOurs_) engine::run().physics->stop();
}

void LevelScene::World::setPaused(bool paused) const {
  if (isOurs_) engine::run().physics->setPaused(paused);
}

LevelScene::LevelScene(lib::Context& host, engine::Group& parent, LevelSceneOptions options)
    : settings_(
          Level::levelPath(options.loadPath, {.spritesPath = options.spritesPath, .directory = options.directory})),
      startAllPaths_(options.startAllPaths),
      world_(options.isPhysicsWorld ? std::make_unique<World>(options.gravity, options.unitsPerMetre) : nullptr),
      manager_(parent),
      context_(host, manager_, parent, std::move(options.actions)),
      parser_(context_) {
  context_.name = options.name;
  context_.own(context_.onPauseChanged([this](bool paused) { setPaused(paused); }));
  context_.own(engine::run().events.listen<engine::FrameEvent>([this](auto&) { manager_.hideFarLevels(); }));
}

LevelScene::LevelScene(lib::Context& host, engine::Group& parent, const std::string& levelName,
                       LevelSceneOptions options)
    : LevelScene(host, parent, std::move(options)) {
  add(levelName);
  begin();
}

double LevelScene::add(const std::string& levelName, engine::Point offset, const std::string& groundName) {
  const LevelRef level = Level::loadLevel(
      levelName, settings_, {.offset = offset, .isPhysics = world_ != nullptr, .startAllPaths = startAllPaths_});
  if (!world_) level->translateSprite(offset);
  const double rightEdge = level->layer->localBounds().xMax;
  manager_.addLoader(level, groundName);
  return rightEdge;
}

void LevelScene::begin() {
  if (context_.service<TriggerCar>()) parser_.addCarCollisionTrigger();
  if (context_.paused()) setPaused(true);
  parser_.parseAndRegister(manager_.allSprites());
}

void LevelScene::setPaused(bool paused) {
  if (world_) world_->setPaused(paused);
  manager_.setPaused(paused);
}

Objects LevelScene::spritesWithTag(int tag) const {
  Objects tagged = manager_.allSprites();
  std::erase_if(tagged, [&](auto& sprite) { return sprite->removed() || qmNode(*sprite).qmTag != tag; });
  return tagged;
}

}  // namespace levels
