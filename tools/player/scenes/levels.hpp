#pragma once

#include <memory>

#include "engine/scene/scenes.hpp"
#include "levels/level_scene.hpp"
#include "lib/sound/sound_set.hpp"

namespace scenes {

/// Plays any level of assets/levels: "levels:garden". In "levels:playground" a touch drops the apple, the blocks jump
/// when they are pressed, and the sun begins the level again.
class LevelsScene : public engine::Scene {
 public:
  /// Takes the level's name as a string.
  void create(const std::any& parameters) override;
  void destroy() override;

  /// Builds the level anew in the next frame.
  void restart() {
    context_.timerMgr.setTimeout(1, [this] { load(); });
  }

 protected:
  lib::Context context_;

 private:
  void load();

  std::optional<lib::SoundSet> sounds_;
  std::string name_;
  std::shared_ptr<engine::Group> stage_;
  levels::HostGroups groups_;
  std::unique_ptr<levels::LevelScene> level_;
};

}  // namespace scenes
