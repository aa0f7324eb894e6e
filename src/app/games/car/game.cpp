#include "app/games/car/game.hpp"

#include "app/games/car/road.hpp"
#include "engine/core/calls.hpp"
#include "engine/run.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"

namespace app {

CarGame::CarGame(CarGameSetup setup)
    : BaseGame(setup.container, "car"),
      setup_(std::move(setup)),
      bkgGroup_(container.add<engine::Group>()),
      playGroup_(container.add<engine::Group>()) {}

void CarGame::onCreate() {
  background_.emplace(*bkgGroup_);
  const auto everywhere = lib::newTouchArea(*bkgGroup_, lib::app().screen.bounds());
  everywhere->listen<engine::TouchEvent>([this](auto& event) { return touch(event); });

  road_.emplace(context, *playGroup_, roadOptions());
  addRoad(*road_, setup_.levelID);
  levels::LoaderManager& manager = road_->manager();
  if (!manager.carPosMark || !manager.endPosMark) throw engine::Error("The road lacks its start or its end mark");
  placeCar();
  placeGoal();
  camera_.emplace(*playGroup_, manager, *background_, *car_);
  camera_->update();

  levels::LevelActionContext& triggers = road_->context();
  triggers.provide<levels::TriggerCar>(*car_);
  triggers.provide<levels::LevelCar>(*car_);
  triggers.provide<levels::LevelCamera>(*camera_);
  triggers.provide<levels::LevelCarGame>(*this);
  groups_.miniGameGroup = container.add<engine::Group>();
  triggers.provide(groups_);
  road_->begin();
}

void CarGame::placeCar() {
  const levels::LoaderManager& manager = road_->manager();
  car_ = manager.grounds->add<Car>(context, setup_.car, CarOptions{.scale = lib::app().config.game.carScale});
  manager.grounds->name = "road";
  car_->toBack();
  car_->start();
  car_->setPosition(manager.carPosMark->position() - engine::Point{0, car_->bodyH() / 2});
}

void CarGame::placeGoal() {
  const levels::LoaderManager& manager = road_->manager();
  const engine::Point end = manager.endPosMark->position();
  goal_ = manager.grounds->add<engine::Rectangle>(end.x, end.y, 20, 20);
  goal_->name = "goal";
  goal_->setVisible(false);
}

void CarGame::startTracking() {
  camera_->track();
  camera_->faceTo(*camera_->getFocusObject(), 0.01);
}

void CarGame::onFrame(double delta) {
  car_->drive(delta);
  if (gameFinished_) return;
  background_->update(delta);
  if (road_->manager().endPosMark->contentBounds().xMax < car_->getHeadPos()) finish();
}

bool CarGame::touch(const engine::TouchEvent& event) {
  if (gameFinished_) return false;
  if (event.phase == engine::TouchPhase::began) {
    engine::run().touches->setFocus(*event.target, event.id);
    car_->setDriveDir(event.x < car_->getBody().toContent({}).x ? -1 : 1);
    car_->setPower(true);
  } else if (event.endsTouch()) {
    car_->setPower(false);
  }
  return true;
}

void CarGame::finish() {
  if (std::exchange(gameFinished_, true)) return;
  car_->stop(*goal_, [this] {
    camera_->pause();
    setup_.onFinish();
  });
}

}  // namespace app
