#pragma once
// The levels of the car game: pages of numbered garages. In an open one waits a car, and a tap leads to its road. The
// others are locked, until the child has driven the roads before them.

#include "app/layout/layout_loader.hpp"
#include "app/screens/my_scene.hpp"
#include "lib/controls/image_button.hpp"
#include "lib/controls/pager_slide_view.hpp"

namespace app {

class SceneLevelSelect : public SceneWith<LevelSelectParams> {
  void onCreate() override;
  void onHide() override;

  void addGrid();
  /// Lays a street along each row of garages, from edge to edge of the screen. They run behind the snowman.
  void addStreets(LayoutNode& hills);
  void addDots();
  void addBackButton();
  /// Returns the garage of a level. Levels count from 1.
  std::shared_ptr<lib::ImageButton> newTile(int level, const std::string& levelName);
  /// Lets what was tapped pop, and then changes to another screen.
  void leave(engine::DisplayObject& tapped, const SceneInfo&);

  PerVisit<std::shared_ptr<lib::PagerSlideView>> grid_{*this};
};

}  // namespace app
