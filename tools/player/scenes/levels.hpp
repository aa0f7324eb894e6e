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
  /// A level plays the common sounds, and those of the game to which it belongs.
  struct Sounds {
    lib::SoundSet common{"level_"}, games{"game_"}, car{"car_"};
  };
  void load();

  std::optional<Sounds> sounds_;
  std::string name_;
  std::shared_ptr<engine::Group> stage_;
  levels::HostGroups groups_;
  std::unique_ptr<levels::LevelScene> level_;
};

}  // namespace scenes
