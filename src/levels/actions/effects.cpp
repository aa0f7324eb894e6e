// Fountains, dust behind the car, and the fading of clouds and light.

#include "engine/run.hpp"
#include "levels/actions/actions.hpp"
#include "levels/level_car.hpp"
#include "levels/nodes/sprite.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/particles.hpp"

namespace levels {
namespace {

using engine::DisplayObject;

/// Sprays drops from the top of its target. While it plays, it stops and begins with the target's place on the screen.
/// Without "play" it goes on as it is.
struct Fountain : Action {
  using Action::Action;
  const bool play = flag("play", false);

  /// What a sprite carries, so that all its actions share one fountain.
  struct Jet {
    std::shared_ptr<lib::Particles> drops;
    bool followsScreen = false;
  };

  void run() override {
    Jet& jet = target().data<Jet>();
    if (!jet.drops) build(jet);
    jet.followsScreen = play;
  }

  void build(Jet& jet) {
    jet.drops = target().parent()->add<lib::Particles>(
        lib::ParticleType{.pictures = {"assets/images/scene/particle/water_ps1.png"},
                          .size = {90, 90},
                          .life = 6000,
                          .speed = 250,
                          .speedSpread = 5,
                          .directionSpread = 25,
                          .weight = 0.3,
                          .scale = 0.1,
                          .scaleSpread = 0.15,
                          .growth = 0.1,
                          .alpha = 0,
                          .alphaSpread = 0.25,
                          .largestAlpha = 0.6,
                          .fadeIn = 3,
                          .fadeOut = 1,
                          .fadeOutDelay = 1200},
        60);
    jet.drops->setPosition(target().x(), target().y() - target().height() * std::abs(target().yScale()) / 2);
    jet.drops->setScale(0.9 * 2.5);
    target().addRemovalHook([drops = jet.drops] { drops->remove(); });
    target().own(eachFrame([this, &jet](double milliseconds) {
      if (jet.followsScreen) jet.drops->rate = lib::isOnScreen(target()) ? 30 : 0;
      jet.drops->update(milliseconds);
    }));
  }
};

/// The dust that a part of the car raises. It grows with the speed, and is left behind on the ground.
class Dust {
 public:
  Dust(LevelActionContext& ctx, LevelCar& car, engine::Color color)
      : dust_(ctx.levelLoader.grounds->add<lib::Particles>(
            lib::ParticleType{.pictures = {"assets/images/scene/particle/smoke3.png"},
                              .color = color,
                              .directionSpread = 30,
                              .weight = -0.25,
                              .rotationSpread = 360,
                              .scale = 0.2,
                              .growth = 1.2,
                              .fadeOut = 1.5,
                              .fadeOutDelay = 150},
            40)) {
    dust_->toBack();  // behind the car
    frames_ = ctx.eachFrame([this, &car](double milliseconds) {
      raise(car);
      dust_->update(milliseconds);
    });
  }
  Dust(const Dust&) = delete;
  ~Dust() { dust_->remove(); }

  bool enabled = false;

 private:
  void raise(LevelCar& car) {
    const double speed = std::abs(car.getSpeed()), size = 256 + speed * 0.1;
    const engine::Bounds body = car.getBody().contentBounds();
    dust_->type.size = {size, size};
    dust_->rate = enabled && !car.isInTheAir() ? speed * 0.15 : 0;
    dust_->origin = dust_->toLocal({body.centre().x, body.yMax});
    dust_->direction = car.getBody().rotation() - 90;
  }

  std::shared_ptr<lib::Particles> dust_;
  engine::ScopedSubscription frames_;
};

struct DustAction : Action {
  DustAction(ActionRequest request, engine::Color color) : Action(std::move(request)), color(color) {}
  const engine::Color color;
  const bool enable = number("enable", {.min = 0, .max = 1}) == 1;

  void run() override {
    auto* car = ctx.service<LevelCar>();
    if (!car) return;
    auto dust = ctx.findKept<Dust>(Kept::particles, actionName);
    if (!dust) ctx.keep(Kept::particles, actionName, dust = std::make_shared<Dust>(ctx, *car, color));
    dust->enabled = enable;
  }
};
struct DesertDust : DustAction {
  explicit DesertDust(ActionRequest request) : DustAction(std::move(request), {1, 0.78, 0.39}) {}
};
struct SnowDust : DustAction {
  explicit SnowDust(ActionRequest request) : DustAction(std::move(request), {1, 1, 1}) {}
};

/// Fades an object in, or out and then hides it. The latest call wins.
void fade(LevelActionContext& ctx, DisplayObject& object, bool isShown, double time) {
  ctx.transMgr.cancel(object);
  if (isShown) object.setVisible(true);
  ctx.transMgr.to(object, {.time = time, .alpha = isShown ? 1 : 0, .onComplete = [isShown](auto& faded) {
                             faded.setVisible(isShown);
                           }});
}

/// Shows or hides the clouds that the host has provided.
struct Cloud : Action {
  using Action::Action;
  const bool hide = flag("hide", false);
  void run() override {
    if (const auto* groups = ctx.service<HostGroups>(); groups && groups->clouds)
      fade(ctx, *groups->clouds, !hide, 150);
  }
};

/// Turns the light off or on: a black cover in the group that the host has provided for it.
struct Dark : Action {
  using Action::Action;
  const bool hide = flag("hide", false);

  struct Cover {
    ~Cover() { sheet->remove(); }
    std::shared_ptr<engine::Rectangle> sheet;
  };

  void run() override {
    const auto* groups = ctx.service<HostGroups>();
    if (!groups || !groups->darkGroup) return;
    auto cover = ctx.findKept<Cover>(Kept::physicsJoints, actionName);
    if (!cover) ctx.keep(Kept::physicsJoints, actionName, cover = makeCover(*groups->darkGroup));
    fade(ctx, *cover->sheet, !hide, 500);
  }

  static std::shared_ptr<Cover> makeCover(engine::Group& group) {
    const auto& screen = lib::app().screen;
    auto cover = std::make_shared<Cover>(group.add<engine::Rectangle>(screen.cx, screen.cy, screen.rw, screen.rh));
    cover->sheet->setColor({0, 0, 0});
    cover->sheet->setAlpha(0);
    cover->sheet->setVisible(false);
    return cover;
  }
};

}  // namespace

void addEffectActions(ActionManager& actions) {
  actions.add<Fountain>("fountain");
  actions.add<Cloud>("cloud");
  actions.add<Dark>("dark");
  actions.add<DesertDust>("desert_dust");
  actions.add<SnowDust>("snow_dust");
}

}  // namespace levels
