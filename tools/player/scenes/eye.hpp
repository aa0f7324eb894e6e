#pragma once

#include <vector>

#include "app/character/eye.hpp"
#include "app/character/spine_container_object.hpp"
#include "app/screens/my_scene.hpp"
#include "lib/sound/sound_set.hpp"

namespace scenes {

/// Two heads that watch every finger. A poked eye shuts, the other one squints, and whoever was poked laughs about it.
/// The large head has two eyes made of pictures; the small one has the eye of a drawn part, with lids of paper.
class EyeScene : public app::MyScene {
  struct Friend {
    std::shared_ptr<app::SpineContainerObject> face;
    double scale;
    std::vector<std::shared_ptr<app::Eye>> eyes = {};
    bool poked = false;
  };
  struct Visit {
    lib::SoundSet sounds{"level_"};
    std::vector<Friend> friends;
    engine::ScopedSubscription frames;
  };
  void onCreate() override;
  Friend& addFriend(const std::string& face, const std::string& mouth, engine::Point place, double scale);
  void blinkAgain(Friend&);
  void sway(engine::DisplayObject&, double angle);
  void laugh(app::CharacterPart& head);
  void watch(Friend&);

  app::PerVisit<Visit> visit_{*this};
};

}  // namespace scenes
