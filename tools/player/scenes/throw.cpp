#include "throw.hpp"

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/controls/image_button.hpp"

namespace scenes {

using app::hide_and_shoot::Shooter, app::hide_and_shoot::Slingshot;

void ThrowScene::create(const std::any& parameters) {
  LevelsScene::create(parameters);
  shootGroup_ = view().add<engine::Group>();
  changeThrower();
  const auto button = lib::ui::newButton(
      {.image = "assets/images/scene/game/slingshot/aim_point.png", .onEvent = [this](lib::ButtonEvent event) {
         if (event.phase == lib::ButtonPhase::release) changeThrower();
       }});
  button->name = "change";
  button->setPosition(lib::app().screen.r - 110, lib::app().screen.t + 110);
  view().insert(button);
  frames_ = engine::run().events.listen<engine::FrameEvent>([this](auto& frame) {
    if (shooter_) shooter_->update(frame.delta);
  });
}

void ThrowScene::changeThrower() {
  shootGroup_->clear();
  const auto put = [this](auto& thrower) {
    view().insertAbove(*shootGroup_, thrower);
    thrower->template listen<Shooter::ShootEnd>([](auto& landing) {
      const auto number = [](double value) { return std::to_string(std::lround(value)); };
      lib::app().log.info("A tomato landed at " + number(landing.point.x) + ", " + number(landing.point.y));
    });
  };
  if (const auto old = std::exchange(shooter_, nullptr)) {
    old->remove();
    put(slingshot_ = std::make_shared<Slingshot>(context_, *shootGroup_));
  } else {
    if (const auto slingshot = std::exchange(slingshot_, nullptr)) slingshot->remove();
    put(shooter_ = std::make_shared<Shooter>(context_, *shootGroup_));
  }
}

void ThrowScene::destroy() {
  frames_.cancel();
  shooter_.reset();
  slingshot_.reset();
  LevelsScene::destroy();
}

}  // namespace scenes
