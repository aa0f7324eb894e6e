#pragma once

#include "app/screens/my_scene.hpp"

namespace scenes {

class DuckWalk;

/// A small world made of the blocks for games. A duck walks to and fro in the snow, and the landscape scrolls by. A
/// behaviour tree decides what it does: it eats the fish that it sees, and rests when it is tired. Swipes send it left
/// and right, let it hop and sit down, and a circle makes it turn a somersault. When the time is up it falls asleep; a
/// touch begins a new day.
class BlocksScene : public app::MyScene {
  void onCreate() override;

  app::PerVisit<DuckWalk> walk_{*this};
};

}  // namespace scenes
