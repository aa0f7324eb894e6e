/*
 * Builds a screen from the "example" layout and puts a looping character into its "friend" group.
 * The character is kept in friend_, which outlives onCreate, so that a tap on the "cheer" button
 * can still reach it.
 */
#include "example.hpp"

#include "app/character/game_character.hpp"
#include "app/layout/psd_ui_manager.hpp"
#include "app/screens/loading.hpp"
#include "app/works/course.hpp"

namespace scenes {

void ExampleScene::onCreate() {
  const app::PsdUiManager ui(*this, view(), "example", true);
  const auto place = ui.getChild<engine::Group>("friend");
  const auto character = friend_.emplace(app::spawnCharacter(*this, *place, app::Course{"5"}.source()));
  character->setScale(character->scaleToFit({700, 1000}));
  character->playAction("show1", {.loop = true});
  // The lambda holds just the scene and looks the character up at the moment of the tap.
  ui.registerButtonAction("cheer", [this] { (*friend_)->playAction("greeting1"); });
  ui.registerButtonAction("close", [] { app::Loading::leaveFor(app::SceneInfo::home()); });
  app::Loading::destroy();  // the curtain, behind which the screen was built
}

}  // namespace scenes
