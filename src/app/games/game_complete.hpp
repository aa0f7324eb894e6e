#pragma once
// The popup at the end of a game. The child's character greets and performs when it is touched; three buttons lead
// back, to the editor and to another game. It is built hidden, with the game, so that its opening costs no time.

#include <functional>
#include <optional>
#include <string>

#include "app/lib/spine_helper/tools/spine_monster.hpp"
#include "app/model/loader/psd_loader/layout_node.hpp"
#include "app/ui/status/transform.hpp"
#include "lib/media/sound_set.hpp"

namespace app {

/// The ways out of a game.
struct GameExits {
  std::function<void()> back, edit;
  std::function<void(const std::string& gameName)> restart;
};

class GameComplete : public Trans {
 public:
  GameComplete(lib::Context& ctx, const CharacterSource&, GameExits);

  /// Pops up, plays the closing tune and lets the character come alive. Call it after the context has been paused.
  void start();

 private:
  void addCharacter(engine::Group& place, const CharacterSource&);
  void addButton(engine::DisplayObject&, std::function<void()> onRelease);
  void chooseGame(const engine::DisplayObject& button);

  lib::Context& ctx_;
  GameExits exits_;
  std::shared_ptr<SpineMonster> monster_;
  std::optional<lib::SoundSet> sounds_;
  size_t animationIndex_ = 0;
};

}  // namespace app
