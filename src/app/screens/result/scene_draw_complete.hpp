#pragma once
// The screen after a build has been saved. The new character greets from its card, which leads back to the list that
// the child came from, into the editor again, or into a game.

#include "app/screens/my_scene.hpp"
#include "app/screens/result/game_entry_card.hpp"
#include "lib/sound/sound_set.hpp"

namespace app {

class SceneDrawComplete : public SceneWith<DrawCompleteParams> {
  void onCreate() override;

  CardExits exits() const;
  void present(GameEntryCard&);

  PerVisit<lib::SoundSet> sounds_{*this};
};

}  // namespace app
