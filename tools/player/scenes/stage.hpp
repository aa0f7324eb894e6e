#pragma once

#include <memory>
#include <vector>

#include "app/character/spine_monster.hpp"
#include "engine/display/text.hpp"
#include "engine/scene/scenes.hpp"
#include "engine/touch/touch.hpp"

namespace scenes {

/// Shows every saved work and course character in every animation, alone or five at once. Their eyes follow a finger,
/// and one that is touched greets or starts.
/// The camera button lays an animation out as a film strip: three characters, each in twelve stills. The scene's
/// parameter names the first animation.
class StageScene : public engine::Scene {
 public:
  void create(const std::any& parameters) override;
  void destroy() override;

 private:
  void addButton(const std::string& name, const std::string& image, engine::Point, std::function<void()>);
  /// Shows the next characters (1), those before (-1) or the same again (0).
  void showCharacters(int step);
  /// Plays the next animation (1) or the one before (-1).
  void chooseAnimation(int step);
  /// Starts the chosen animation on all characters.
  void perform();
  /// Lets the character under a finger play the next of a few answers.
  void answer(engine::Point finger);
  /// Makes the characters' eyes follow a finger while it is down.
  bool followFinger(const engine::TouchEvent&);

  std::vector<app::CharacterSource> sources_;
  std::vector<std::string> animations_;
  int first_ = 0, animation_ = 0;  // indices into the two lists above
  int answers_ = 0;                // counts them
  bool five_ = true, strip_ = false;
  std::vector<std::shared_ptr<app::SpineMonster>> dancers_;
  std::shared_ptr<engine::Group> floor_;
  std::shared_ptr<engine::DisplayObject> finger_;
  std::shared_ptr<engine::Text> title_;
};

}  // namespace scenes
