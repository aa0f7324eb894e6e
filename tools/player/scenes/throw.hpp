#pragma once
// A level to throw tomatoes at. The button in the corner changes between the tap that throws and the slingshot. The log
// tells where each tomato lands.

#include "app/games/hide_and_shoot/slingshot.hpp"
#include "levels.hpp"

namespace scenes {

class ThrowScene : public LevelsScene {
 public:
  void create(const std::any& parameters) override;
  void destroy() override;

 private:
  void changeThrower();

  std::shared_ptr<engine::Group> shootGroup_;
  // One of them is null.
  std::shared_ptr<app::hide_and_shoot::Shooter> shooter_;
  std::shared_ptr<app::hide_and_shoot::Slingshot> slingshot_;
  engine::ScopedSubscription frames_;
};

}  // namespace scenes
