#include "engine/graphics/fonts.hpp"

#include <gtest/gtest.h>

#include "engine/run.hpp"

using namespace engine;

namespace {

TEST(FontsTest, MeasuresInUnitsAndDrawsInPixels) {
  engine::Run run({.windowless = true});
  const Size once = run.fonts->measure(Font::app, 48, "Paper"), twice = run.fonts->measure(Font::app, 96, "Paper");
  EXPECT_GT(once.width, 48);
  EXPECT_DOUBLE_EQ(twice.width, 2 * once.width);

  for (double scale : {0.25, 0.37, 1.0, 2.6}) {
    const auto label = run.fonts->label(Font::app, 48 * scale, "Paper");
    ASSERT_TRUE(label);
    EXPECT_NEAR(label->width(), once.width * scale, 2);
    EXPECT_NEAR(label->height(), once.height * scale, 2);
  }
  const auto label = run.fonts->label(Font::app, 48, "Paper");
  EXPECT_EQ(run.fonts->label(Font::app, 48, "Paper"), label);
  EXPECT_EQ(run.textures->totals().textures, 1);
}

TEST(FontsTest, AnyTextDrawsSomething) {
  engine::Run run({.windowless = true});
  for (const std::string& text :
       {std::string("Bj\xc3"), std::string("\xff\xfe\x80"), std::string("小明"), std::string(100000, 'w')}) {
    EXPECT_GT(run.fonts->measure(Font::app, 48, text).width, 0);
    EXPECT_TRUE(run.fonts->label(Font::app, 48, text));
  }
  EXPECT_EQ(run.fonts->measure(Font::app, 48, "").width, 0);
  EXPECT_FALSE(run.fonts->label(Font::app, 48, ""));
}

}  // namespace
