#include "app/games/car/race_view.hpp"

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"

namespace app {
namespace race_view {

constexpr engine::BodyFilter filter{.category = 2, .mask = 2, .group = -1};
constexpr double torque = 15;

}  // namespace race_view

RaceView::RaceView(lib::Context& ctx, const CarSource& source, engine::Size size) : Container(size.width, size.height) {
  addStrip();
  addStrip();
  car_ = world_->add<Car>(ctx, source, CarOptions{.scale = 0.3, .filter = race_view::filter, .isSimple = true});
  car_->start();
  car_->clearListeners();
  car_->setSpeed(race_view::torque);
  frames_ = engine::run().events.listen<engine::FrameEvent>([this](auto&) { follow(); });
}

void RaceView::addStrip() {
  const auto strip = lib::app().images->newImageRect(*world_, "assets/images/scene/build/finish/success-8.png");
  const double width = strip->width(), height = strip->height(), top = 0.37 * height, bottom = 0.45 * height;
  strip->setX(strips_.empty() ? 0 : strips_.back()->x() + width);
  engine::run().physics->addBody(
      *strip, engine::BodyKind::fixed,
      {{.friction = 1,
        .bounce = 0,
        .filter = {.category = 2, .mask = 2},
        .shape = {{-width / 2, top}, {width / 2, top}, {width / 2, bottom}, {-width / 2, bottom}}}});
  strips_.push_back(strip);
}

void RaceView::follow() {
  world_->setX(-car_->getBody().x());
  const auto first = strips_.front();
  if (world_->x() + first->x() + first->width() / 2 > -width() / 2) return;
  strips_.pop_front();
  first->setX(strips_.back()->x() + first->width());
  strips_.push_back(first);
}

}  // namespace app
