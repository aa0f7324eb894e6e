#include "Quillmap/level_scene.hpp"

#include "app_fixture.hpp"
#include "child.hpp"
#include "engine/scene/scenes.hpp"
#include "player/scenes/scenes.hpp"

namespace {

using BakedLevels = AppFixture;

TEST_F(BakedLevels, the_stage_of_hide_and_shoot_has_shelters_and_leaves_nothing_behind) {
  lib::Context host;
  const Census before(run);
  {
    const quillmap::LevelScene scene(host, *run.stage, "level_shoot03");
    wait(50);
    EXPECT_TRUE(run.physics->running());
    ASSERT_GE(scene.spritesWithTag(1).size(), 6u);
    for (const auto& shelter : scene.spritesWithTag(1)) {
      EXPECT_FALSE(shelter->visible());
      EXPECT_GT(shelter->width(), 100);
    }
    EXPECT_FALSE(scene.spritesWithTag(0).empty());
  }
  wait(50);
  EXPECT_FALSE(run.physics->running());
  EXPECT_EQ(Census(run), before);
}

TEST_F(BakedLevels, the_playground_moves_as_its_list_says_and_bears_a_child) {
  scenes::add(*run.scenes);
  run.scenes->go("levels");
  wait(2500);
  const Census before(run);
  EXPECT_NEAR(shown("block1")->y(), 1730 - 65, 3);
  EXPECT_NEAR(shown("sails")->rotation(), 50 * 2.5, 3);
  EXPECT_NEAR(shown("sails")->y(), 1160, 1);
  EXPECT_GT(shown("bee")->x(), 768);
  EXPECT_EQ(shown("apple")->y(), 1130);

  tapOn("apple");
  double largest = 0;
  for (int frame = 0; frame < 150; ++frame) {
    run.frame();
    largest = std::max(largest, shown("block1")->xScale());
  }
  EXPECT_GT(largest, 1.2) << "the apple has not come down the slide";

  Child(run, 1).play(80);
  tapOn("sun");
  wait(2500);
  EXPECT_EQ(Census(run), before);
}

}  // namespace
