#include "engine/graphics/outline.hpp"

#include <gtest/gtest.h>

#include <random>

#include "lib/math/polygon.hpp"

using namespace engine;

namespace {

/// A picture whose opaque pixels are drawn as letters.
Picture drawn(const std::vector<std::string>& rows) {
  Picture picture{static_cast<int>(rows[0].size()), static_cast<int>(rows.size()), {}};
  for (const auto& row : rows)
    for (char c : row)
      picture.pixels.insert(picture.pixels.end(), {0, 0, 0, static_cast<unsigned char>(c == '#' ? 255 : 100)});
  return picture;
}

TEST(OutlineTest, FollowsTheLargestArea) {
  const auto outline = traceOutline(drawn({"##......",  //
                                           "...####.",  //
                                           "#..####.",  //
                                           "...####."}),
                                    0.3);
  const lib::Polygon polygon(outline);
  EXPECT_NEAR(polygon.area(), 12, 1.5);
  EXPECT_TRUE(polygon.contains({5, 2.5}));
  EXPECT_FALSE(polygon.contains({0.5, 0.5}));
  EXPECT_TRUE(traceOutline(drawn({"...."}), 1).empty());
}

TEST(OutlineTest, NeverCrossesItselfHoweverRoughTheEdge) {
  std::mt19937 random(1);
  for (int i = 0; i < 300; ++i) {
    std::vector<std::string> rows(12, std::string(12, '.'));
    for (auto& row : rows)
      for (char& c : row) c = random() % 3 ? '#' : '.';
    for (double deviation : {0.0, 2.0, 10.0}) EXPECT_TRUE(lib::Polygon(traceOutline(drawn(rows), deviation)).isLegal());
  }
}

}  // namespace
