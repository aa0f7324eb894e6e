#include "levels.hpp"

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
    if (!body) return;
    body->setVelocity({0, -speed});
    body->setAngularVelocity(200);
  }
};

/// Makes a picture swell and shrink back, with a sound.
struct CheerAction : Action {
  using Action::Action;
  void run() override {
    lib::app().sounds->play("touch");
    ctx.host.transMgr.cancel(target());
    target().setScale(1.3);
    ctx.host.transMgr.to(target(), {.time = 400, .xScale = 1, .yScale = 1});
  }
};

/// Begins the level again.
struct AgainAction : Action {
  using Action::Action;
  void run() override { ctx.service<LevelsScene>()->restart(); }
};

}  // namespace

void LevelsScene::create(const std::any&) {
  const auto& screen = lib::app().screen;
  view().add<engine::Rectangle>(screen.cx, screen.cy, screen.aw, screen.ah)->setColor({0.62, 0.83, 0.9});
  view().add<engine::Rectangle>(screen.cx, 2400, screen.aw, 640)->setColor({0.55, 0.77, 0.42});  // for tall screens
  load();
}

void LevelsScene::load() {
  levels::ActionManager actions;
  actions.add<DropAction>("drop");
  actions.add<TossAction>("toss");
  actions.add<CheerAction>("cheer");
  actions.add<AgainAction>("again");
  level_.reset();
  level_ = std::make_unique<levels::LevelScene>(
      context_, view(), "playground",
      levels::LevelSceneOptions{.loadPath = "assets/levels/playground", .actions = actions});
  level_->context().provide(*this);
}

void LevelsScene::destroy() { level_.reset(); }

}  // namespace scenes
