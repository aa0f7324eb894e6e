/*
 * Checks how a sprite steps through a sequence as frames are played, and how it behaves when a
 * frame or sequence does not exist.
 */
#include "engine/display/sprite.hpp"

#include <gtest/gtest.h>

#include "engine/run.hpp"

using namespace engine;

namespace {

struct SpriteTest : testing::Test {
  engine::Run run{{.windowless = true}};
  SheetRef sheet = std::make_shared<Sheet>(Sheet{
      run.textures->make({4, 2, std::vector<unsigned char>(32, 255)}), {80, 40}, {{0, 0, 20, 40}, {20, 0, 60, 30}}});
};

TEST_F(SpriteTest, PlaysOnTheFrameClockAndStopsAfterItsLoops) {
  auto sprite =
      run.stage->add<Sprite>(sheet, std::vector<Sprite::Sequence>{{"once", {1, 2}, 100, 1}, {"on", {2, 1}, 100}});
  sprite->play();
  // The two entries share the 100 ms, 50 each: at 40 ms the first still shows, at 60 the second,
  // and 120 is past the single loop, so the sprite stops on its last frame.
  run.frame(40);
  EXPECT_EQ(sprite->frame(), 1);
  run.frame(20);
  EXPECT_EQ(sprite->frame(), 2);
  EXPECT_EQ(sprite->width(), 60);
  run.frame(60);
  EXPECT_EQ(sprite->frame(), 2);
  EXPECT_FALSE(sprite->playing());
  sprite->play();
  EXPECT_EQ(sprite->frame(), 1);

  sprite->setSequence("on");
  sprite->play();
  for (int i = 0; i < 6; ++i) run.frame(50);
  EXPECT_TRUE(sprite->playing());
  EXPECT_EQ(sprite->frame(), 1);
}

TEST_F(SpriteTest, FramesThatAreNotThereDoNoHarm) {
  auto sprite = run.stage->add<Sprite>(sheet, 7);
  // The sheet has two frames, so the 7 names none, hence the width 0 below.
  sprite->setFrame(2);
  sprite->setSequence("missing");
  run.frame();
  EXPECT_EQ(sprite->frame(), 1);
  EXPECT_EQ(sprite->width(), 0);
}

}  // namespace
