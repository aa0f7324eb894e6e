#pragma once

#include "app/character/spine_monster.hpp"
#include "app/screens/my_scene.hpp"

namespace scenes {

/// The smallest whole screen, to copy from: a friend who cheers when the button is tapped, and a way out. Its pictures
/// are in art/screens/example.list, their places in art/layouts/example.txt, and tests/scripts/example.play plays it.
class ExampleScene : public app::MyScene {
  void onCreate() override;

  app::PerVisit<std::shared_ptr<app::SpineMonster>> friend_{*this};
};

}  // namespace scenes
