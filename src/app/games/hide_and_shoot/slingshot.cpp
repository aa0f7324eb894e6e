/*
 * Lets the child aim by pulling a knob and throws when it is let go. Touch events reach touch,
 * which passes moves to pull and ends the grip with shoot and release. The positions of knob and
 * aim mark are the shared state: the bands are stretched to the knob, and the throw goes to the
 * mark.
 */
#include "app/games/hide_and_shoot/slingshot.hpp"

#include "app/games/hide_and_shoot/sounds.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/images.hpp"

namespace app::hide_and_shoot {
namespace slingshot {

constexpr double forkInset = 118;  // of the fork's tips from the sides of the picture

std::shared_ptr<engine::Image> add(engine::Group& group, const std::string& picture) {
  return lib::app().images->newImageRect(group, "assets/images/scene/game/" + picture + ".png");
}

}  // namespace slingshot

// Members are initialised in the order of their declaration, and each picture is added on
// creation, so that order is also the drawing order: the aim mark at the back, the knob on top.
Slingshot::Slingshot(lib::Context& ctx, engine::Group& shootGroup)
    : ctx_(ctx),
      tomatoes_(ctx, shootGroup),
      aim_(slingshot::add(*this, "slingshot/aim_point")),
      slingshot_(slingshot::add(*this, "slingshot/slingshot")),
      right_{slingshot::add(*this, "slingshot/line"), 1, 36},
      left_{slingshot::add(*this, "slingshot/line"), -1, 50},
      ball_(slingshot::add(*this, "tomato")),
      knob_(slingshot::add(*this, "slingshot/pull_tap")) {
  const lib::ScreenBox& screen = lib::app().screen;
  slingshot_->setPosition(screen.cx, screen.b - 0.45 * slingshot_->height());
  const engine::Point top{screen.cx, slingshot_->y() - slingshot_->height() / 2};
  knobRest_ = top + engine::Point{0, 160};
  ballRest_ = knobRest_ - engine::Point{0, 24};
  aim_->name = "aim";
  aim_->setAlpha(0.8);
  knob_->name = "knob";
  knob_->listen<engine::TouchEvent>([this](auto& event) { return touch(event); });
  // Needs the rest positions set above.
  release();
  aim_->setPosition(top);
}

void Slingshot::reset(const Band& band) {
  const engine::Point fork{slingshot_->x() + band.side * (slingshot_->width() / 2 - slingshot::forkInset),
                           slingshot_->y() - slingshot_->height() / 2 + band.forkDepth};
  const engine::Point edge = knob_->position() + engine::Point{band.side * (knob_->width() / 2 + 4), 0};
  const engine::Point way = fork - knob_->position();
  band.image->setPosition((fork + edge) * 0.5);
  // A band 200 wide whose fork end is 300 from the knob's centre gets the scale 1.5. The width
  // leaves the scale out, so repeated calls do not add up.
  band.image->setXScale(std::hypot(way.x, way.y) / band.image->width());
  band.image->setRotation(engine::toDegrees(std::atan2(way.y, way.x)));
}

bool Slingshot::touch(const engine::TouchEvent& event) {
  if (event.phase == engine::TouchPhase::began) {
    // A second finger cannot take over the knob while one holds it.
    if (!grip_.id()) grip_.take(*knob_, event);
    return true;
  }
  if (!grip_.follows(event)) return false;
  if (event.phase == engine::TouchPhase::moved) {
    pull(grip_.step(event, *this));
    return true;
  }
  // The throw has to read the aim mark before release moves it back. A touch that finishes in
  // another phase than ended throws nothing, but still puts all back.
  if (event.phase == engine::TouchPhase::ended && !lock_) shoot(knobRest_, aim_->position());
  release();
  return true;
}

void Slingshot::pull(engine::Point step) {
  constexpr double reach = 3.2, lowest = 120;  // below the top of the slingshot
  sounds::drag();
  knob_->translate(step.x, step.y);
  ball_->translate(step.x, step.y);
  ball_->setVisible(true);
  reset(right_);
  reset(left_);
  const engine::Point way = knobRest_ - knob_->position();
  // The mark mirrors the pull: a knob 30 to the right and 100 below its rest puts it 30 to the
  // left and 320 above.
  aim_->setPosition(knobRest_ + engine::Point{way.x, reach * way.y});
  // The knob rests 160 below the top, so the mark has to rise by 40 to pass the limit of 120. A
  // pull of less than 12.5 downwards therefore locks the throw.
  lock_ = aim_->y() > slingshot_->y() - slingshot_->height() / 2 + lowest;
  aim_->setVisible(!lock_);
}

void Slingshot::release() {
  knob_->setPosition(knobRest_);
  ball_->setPosition(ballRest_);
  ball_->setVisible(false);
  reset(right_);
  reset(left_);
  aim_->setVisible(false);
  aim_->setPosition(slingshot_->x(), slingshot_->y() - slingshot_->height() / 2 + 4);
}

void Slingshot::shoot(engine::Point from, engine::Point to) {
  // The tomato is kept in no member, so throws do not disturb each other.
  const auto tomato = tomatoes_.add(from, 1);
  tomato->setRotation(lib::randomInt(180, 360));
  tomato->toBack();
  const auto land = guard([this](engine::DisplayObject& landed) {
    // Read before the tomato is removed, for the splash and the listeners.
    const engine::Point place = landed.position();
    tomatoes_.splash(place, 0.1, 400);
    landed.remove();
    dispatch(Shooter::ShootEnd{place});
  });
  ctx_.transMgr.to(
      *tomato, {.time = 300, .x = to.x, .y = to.y, .xScale = 0.2, .yScale = 0.2, .rotation = 0, .onComplete = land});
}

}  // namespace app::hide_and_shoot
