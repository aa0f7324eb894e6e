#pragma once

#include "app/character/spine_monster.hpp"
#include "app/screens/my_scene.hpp"
#include "lib/touch/touch_manager.hpp"

namespace scenes {

/// A friend to take apart: a finger pulls its parts elsewhere, and then it dances as it is. Red dots mark the joints
/// that the rig has found. Every touch brings the next dance.
class RigScene : public app::SceneWith<app::CharacterSource> {
  struct Visit {
    app::CharacterDocument document;               // the parts as they lie now
    std::shared_ptr<app::CombinationObject> role;  // stands there while a finger is down
    std::shared_ptr<app::SpineMonster> dancer;     // takes its place when the finger is lifted
    double scale = 1;
    app::PartRef held;
    lib::Grip grip;
    size_t dance = 0;
  };
  void onCreate() override;
  void onTouch(const engine::TouchEvent&);
  void stand();
  void dance();

  app::PerVisit<Visit> visit_{*this};
};

}  // namespace scenes
