#pragma once

#include <memory>

#include "engine/scene/scenes.hpp"
#include "levels/level_scene.hpp"

namespace scenes {

/// Plays art/levels/playground.list. A touch drops the apple, the blocks jump when they are pressed, and the sun begins
/// the level again.
class LevelsScene : public engine::Scene {
 public:
  void create(const std::any& parameters) override;
  void destroy() override;

  /// Builds the level anew in the next frame.
  void restart() {
    context_.timerMgr.setTimeout(1, [this] { load(); });
  }

 private:
  void load();

  lib::Context context_;
  std::unique_ptr<levels::LevelScene> level_;
};

}  // namespace scenes
