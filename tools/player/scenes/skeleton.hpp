#pragma once

#include "app/character/spine_animation.hpp"
#include "app/screens/my_scene.hpp"
#include "engine/display/text.hpp"

namespace scenes {

/// Shows one skeleton alone; the parameter is its name. A touch plays its next animation. The animation's name stands
/// above it, and the events that happen appear below. A skeleton without pictures shows its bones. After a moment it
/// stands there at half its size too, as small screens show it.
class SkeletonScene : public app::SceneWith<std::string> {
  struct Visit {
    std::shared_ptr<app::SpineAnimation> skeleton, half;
    std::shared_ptr<engine::Text> title, event;
    size_t next = 0;
  };
  void onCreate() override;
  std::shared_ptr<app::SpineAnimation> addSkeleton();
  void playNext();

  app::PerVisit<Visit> visit_{*this};
};

}  // namespace scenes
