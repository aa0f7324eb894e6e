#include "engine/graphics/capture.hpp"

#include <gtest/gtest.h>

#include "engine/graphics/picture.hpp"
#include "engine/run.hpp"

using namespace engine;

namespace {

TEST(CaptureTest, SavesAnObjectWholeAndOnNothing) {
  engine::Run app({.windowless = true, .width = 768, .height = 1024});
  app.stage->add<Rectangle>(0, 0, 500, 500);
  auto group = app.stage->add<Group>();
  auto box = group->add<Rectangle>(-30, 100, 40, 40);  // off the screen
  box->setColor({1, 0, 0, 0.5});
  group->add<Rectangle>(30, 100, 40, 40)->setVisible(false);
  group->setScale(2);  // one pixel a unit of the group

  ASSERT_TRUE(savePicture(*group, "group.png", 0.5));
  const auto picture = readPicture(app.files->path("group.png"));
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->width, 100);
  EXPECT_EQ(picture->height, 40);
  const auto at = [&](int x, int y) {
    return picture->pixels[(y * 100 + x) * 4] * 1000 + picture->pixels[(y * 100 + x) * 4 + 3];
  };
  EXPECT_EQ(at(20, 20), 128128);
  EXPECT_EQ(at(80, 20), 0);

  const auto image = capture(*group);
  EXPECT_EQ(image->width(), 200);
  EXPECT_FALSE(savePicture(*group, "no/such/folder.png", 1));
}

}  // namespace
