#include "Quillmap/level_scene.hpp"

#include "app_fixture.hpp"
#include "child.hpp"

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

}  // namespace
