#include "player/scenes/fills.hpp"

#include <gtest/gtest.h>

TEST(SheetFill, ShowsTheMiddleOfAPicture) {
  struct {
    double picture, sheet, start;
  } cases[] = {{600, 600, 44}, {512, 520, 4}, {510, 520, 4}, {300, 512, 0}};
  for (const auto& [picture, width, start] : cases) {
    const auto sheet = scenes::createImageSheetFill(nullptr, {picture, 600}, {512, 512});
    EXPECT_EQ(sheet.contentSize, (engine::Size{width, 600})) << picture;
    EXPECT_EQ(sheet.frames.at(0).x, start) << picture;
    EXPECT_EQ(sheet.frames.at(0).width, 512);
  }
}
