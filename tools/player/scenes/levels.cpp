/*
 * Runs a level inside a scene, with four actions added to those of the app. create sets up what
 * outlives a restart: the sounds, the background, the stage and the host groups. load builds the
 * level itself on that stage and can run again, which is how the "again" action reaches back
 * through restart.
 */
#include "levels.hpp"

#include "app/games/level_actions.hpp"
#include "documents.hpp"
#include "engine/display/shapes.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/sound/sound_list.hpp"

namespace scenes {
namespace {

using levels::Action;

/// Lets a static body fall.
struct DropAction : Action {
  using Action::Action;
  void run() override {
    if (const auto body = engine::run().physics->body(target())) body->setKind(engine::BodyKind::dynamic);
  }
};

/// Throws a body upwards.
struct TossAction : Action {
  using Action::Action;
  double speed = number("speed", {.min = 0, .max = 5000, .otherwise = 1300});
  void run() override {
    const auto body = engine::run().physics->body(target());
    // A target without a body is left alone.
    if (!body) return;
    // The y axis points down, so a negative speed throws upwards.
    body->setVelocity({0, -speed});
    body->setAngularVelocity(200);
  }
};

/// Makes a picture swell and shrink back, with a sound.
struct CheerAction : Action {
  using Action::Action;
  void run() override {
    lib::app().sounds->play("touch");
    // Without this, a second cheer within 400 ms would compete with the transition of the first.
    // The picture ends at scale 1, whatever scale it had before.
    ctx.transMgr.cancel(target());
    target().setScale(1.3);
    ctx.transMgr.to(target(), {.time = 400, .xScale = 1, .yScale = 1});
  }
};

/// Returns the folder in which a level lies.
std::string folderOf(const std::string& level) {
  const auto levels = documentsIn("assets/levels", ".pqms");
  const auto found = std::ranges::find(levels, level, &Document::name);
  if (found == levels.end()) throw engine::Error("There is no level \"" + level + "\"");
  return found->folder;
}

/// Returns the folder with the pictures of a level. The pieces and panels of roads share those of the roads.
std::string spritesOf(const std::string& folder) {
  // The level's own folder wins. Otherwise the last part of the path is replaced: "a/b/c" without
  // sprites leads to "a/b/sprites".
  const std::string own = folder + "/sprites";
  if (engine::run().files->isDirectory(own, engine::Directory::resource)) return own;
  return folder.substr(0, folder.rfind('/')) + "/sprites";
}

/// Begins the level again.
struct AgainAction : Action {
  using Action::Action;
  // The scene is found as a service because load provides it to the level's context.
  void run() override { ctx.service<LevelsScene>()->restart(); }
};

}  // namespace

void LevelsScene::create(const std::any& parameters) {
  // Throws std::bad_any_cast if the parameter is not a std::string.
  name_ = std::any_cast<std::string>(parameters);
  sounds_.emplace();
  const auto& screen = lib::app().screen;
  view().add<engine::Rectangle>(screen.cx, screen.cy, screen.rw, screen.rh)->setColor({0.62, 0.83, 0.9});
  view().add<engine::Rectangle>(screen.cx, 2580, screen.rw, 1000)->setColor({0.55, 0.77, 0.42});  // for tall screens
  stage_ = view().add<engine::Group>();
  for (auto* group : {&groups_.miniGameGroup, &groups_.darkGroup, &groups_.drawLayerGroup})
    *group = view().add<engine::Group>();
  load();
}

void LevelsScene::load() {
  levels::ActionManager actions = app::levelActions();
  actions.add<DropAction>("drop");
  actions.add<TossAction>("toss");
  actions.add<CheerAction>("cheer");
  actions.add<AgainAction>("again");
  // The old level must leave the shared stage before the new one is built; the assignment below
  // alone would destroy it only afterwards. As this also ends the level whose action asked for a
  // restart, restart calls load from a timer.
  level_.reset();
  const std::string folder = folderOf(name_);
  level_ = std::make_unique<levels::LevelScene>(
      context_, *stage_,
      levels::LevelSceneOptions{
          .name = name_, .loadPath = folder, .spritesPath = spritesOf(folder), .actions = actions});
  level_->add(name_);
  // Both services are provided before begin(), so that they are there when the level starts.
  level_->context().provide(*this);
  level_->context().provide(groups_);
  level_->begin();
}

void LevelsScene::destroy() {
  level_.reset();
  sounds_.reset();
}

}  // namespace scenes
