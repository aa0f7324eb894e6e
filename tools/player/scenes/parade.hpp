#pragma once
// Shows the parade of the sample cars.

#include "app/games/car/parade.hpp"
#include "engine/scene/scenes.hpp"

namespace scenes {

class ParadeScene : public engine::Scene {
  void create(const std::any&) override {
    parade_.emplace(view());
    parade_->create();
    parade_->start();
  }
  void destroy() override {
    parade_->exit();
    view().clear();
    parade_.reset();
  }
  std::optional<app::CarParade> parade_;
};

}  // namespace scenes
