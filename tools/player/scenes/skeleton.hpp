#pragma once

#include "app/character/spine_animation.hpp"
#include "app/screens/my_scene.hpp"
#include "engine/display/text.hpp"
#include "engine/touch/touch.hpp"

namespace scenes {

/// Shows one skeleton alone; the parameter is its name. A touch plays its next animation. The animation's name stands
/// above it, and the events that happen appear below. A skeleton without pictures shows its bones. After a moment it
/// stands there at half its size too, as small screens show it.
///
/// A skeleton with a bone "finger" plays its first animation by itself, again and again, and a touch leads that bone.
class SkeletonScene : public app::SceneWith<std::string> {
  struct Visit {
    std::shared_ptr<app::SpineAnimation> skeleton, half;
    std::shared_ptr<engine::Text> title, event;
    std::optional<engine::TouchEvent> finger;
    size_t next = 0;
  };
  void onCreate() override;
  std::shared_ptr<app::SpineAnimation> addSkeleton();
  /// Moves the bone on towards the finger on the screen, or home when there is none.
  void lead(engine::skeleton::Bone&, const app::SpineAnimation& body, double milliseconds);
  void playNext();

  app::PerVisit<Visit> visit_{*this};
};

}  // namespace scenes
