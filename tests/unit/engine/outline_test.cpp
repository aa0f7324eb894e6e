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

TEST(OutlineTest, FollowsEveryAreaAndHole) {
  const std::vector<std::string> rows{"##.......",  //
                                      "...#####.",  //
                                      "#..#..##.",  //
                                      ".#.#####."};
  const auto outlines = traceOutlines(drawn(rows), 0.1);
  EXPECT_EQ(outlines.size(), 5u);
  for (int y = 0; y < 4; ++y)
    for (int x = 0; x < 9; ++x) {
      int around = 0;
      for (const auto& outline : outlines) around += lib::Polygon(outline).contains({x + 0.5, y + 0.5});
      EXPECT_EQ(around % 2, rows[y][x] == '#') << x << ", " << y;
    }
  EXPECT_TRUE(traceOutlines(drawn({"...."}), 1).empty());
}

TEST(OutlineTest, NeverCrossesItselfHoweverRoughTheEdge) {
  std::mt19937 random(1);
  for (int i = 0; i < 300; ++i) {
    std::vector<std::string> rows(12, std::string(12, '.'));
    for (auto& row : rows)
      for (char& c : row) c = random() % 3 ? '#' : '.';
    for (double deviation : {0.0, 2.0, 10.0})
      for (const auto& outline : traceOutlines(drawn(rows), deviation)) EXPECT_TRUE(lib::Polygon(outline).isLegal());
  }
}

}  // namespace
