#pragma once
// Shows one piece of a road without a car. A finger drags it along.

#include "app/games/car/background.hpp"
#include "app/games/car/road.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/graphics/draggable_camera.hpp"

namespace scenes {

/// Takes the piece's name: "7", "start" or "end".
class RoadScene : public engine::Scene {
  void create(const std::any& parameters) override {
    background_.emplace(view());
    const auto layer = view().add<engine::Group>();
    road_.emplace(context_, *layer, app::roadOptions());
    const double right = road_->add("level" + std::any_cast<std::string>(parameters), {}, "road");
    auto& world = static_cast<engine::Group&>(layer->child(0));
    camera_.emplace(view(), world, engine::Point{768, 1300}, lib::CameraScope{.left = 768, .right = right - 768});
    background_->addToCamera(*camera_);
    camera_->addLayer("road", layer);
    camera_->track(context_);
  }
  void destroy() override {
    camera_.reset();
    road_.reset();
    background_.reset();
  }

  lib::Context context_;
  std::optional<app::Background> background_;
  std::optional<levels::LevelScene> road_;
  std::optional<lib::DraggableCamera> camera_;
};

}  // namespace scenes
