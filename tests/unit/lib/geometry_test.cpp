#include "lib/math/geometry.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/calls.hpp"
#include "engine/display/shapes.hpp"
#include "lib/math/blob_outline.hpp"
#include "lib/math/clipping.hpp"
#include "lib/math/combinatorics.hpp"
#include "lib/math/map.hpp"
#include "lib/math/polygon.hpp"

namespace lib {
namespace {

using engine::Point;
using testing::ElementsAre;
using testing::IsEmpty;

const Ring square{{0, 0}, {100, 0}, {100, 100}, {0, 100}, {0, 0}};

double areaOf(const Rings& rings) {
  double doubled = 0;
  for (const Ring& ring : rings) doubled += signedArea(ring);
  return std::abs(doubled) / 2;
}

TEST(GeometryTest, MeasuresAlongLines) {
  EXPECT_EQ(angleAtVectors({0, 0}, {1, 0}, {5, 5}, {5, 6}), 90);
  EXPECT_EQ(projectPointLine({15, 5}, {0, 0}, {10, 0}).at, (Point{15, 0}));
  EXPECT_FALSE(projectPointLine({15, 5}, {0, 0}, {10, 0}).onSegment());
  EXPECT_EQ(hit({15, 5}, {0, 0}, {10, 0}).at, (Point{10, 0}));
  EXPECT_EQ(hit({15, 5}, {1, 1}, {1, 1}).at, (Point{1, 1}));
  EXPECT_EQ(twoLinesIntersection({0, 0}, {10, 0}, {5, 5}, {5, 10}), std::pair(0.5, -1.0));
  EXPECT_FALSE(twoLinesIntersection({0, 0}, {10, 0}, {5, 5}, {15, 5}));
  EXPECT_EQ(offsetSegment({0, 0}, {10, 0}, 3).second, (Point{10, 3}));

  EXPECT_THAT(segmentsIntersection({0, 0}, {10, 0}, {5, 0}, {20, 0}), ElementsAre(Point{10, 0}, Point{5, 0}));
  EXPECT_THAT(segmentsIntersection({0, 0}, {10, 0}, {10, 0}, {10, 9}, false), IsEmpty());
  EXPECT_THAT(segmentsIntersection({0, 0}, {10, 0}, {5, -5}, {5, 5}, false), ElementsAre(Point{5, 0}));

  // The corner on the upper edge lies on one line with its neighbours.
  EXPECT_THAT(zoomPolygon(std::vector<Point>{{0, 0}, {5, 0}, {10, 0}, {10, 10}, {0, 10}}, 1),
              ElementsAre(Point{1, 1}, Point{5, 1}, Point{9, 1}, Point{9, 9}, Point{1, 9}));
}

TEST(HullTest, EndsForEveryList) {
  EXPECT_THAT(jarvis(std::vector<Point>{{0, 0}, {1, -1}, {2, 0}, {1, 1}, {1, 0}}),
              ElementsAre(Point{1, -1}, Point{2, 0}, Point{1, 1}, Point{0, 0}));
  EXPECT_EQ(jarvis(std::vector<Point>{{0, 1}, {0, 2}, {0, 0}, {2, 0}, {2, 2}}).size(), 4u);
  EXPECT_EQ(jarvis(std::vector<Point>{{1, 1}, {1, 1}, {1, 1}}).size(), 1u);
  EXPECT_THAT(jarvis(std::vector<Point>{{0, 0}, {1, 1}}), IsEmpty());
}

TEST(ClippingTest, CombinesPolygonsWithHoles) {
  const Ring hole{{20, 20}, {40, 20}, {40, 40}, {20, 40}, {20, 20}},
      right{{50, 0}, {150, 0}, {150, 100}, {50, 100}, {50, 0}};
  const struct {
    BooleanOperation operation;
    double area;
  } cases[] = {{BooleanOperation::intersection, 5000},
               {BooleanOperation::union_, 14600},
               {BooleanOperation::difference, 4600},
               {BooleanOperation::xor_, 9600}};
  for (const auto& [operation, area] : cases) {
    const Rings result = boolean({square, hole}, {right}, operation);
    EXPECT_NEAR(areaOf(result), area, 0.01);
    for (const Ring& ring : result) EXPECT_EQ(ring.front(), ring.back());
  }
  EXPECT_THAT(boolean({square}, {}, BooleanOperation::intersection), IsEmpty());
}

TEST(ClippingTest, GrowsAndShrinksPolygonsAndLines) {
  const Ring line{{415, -409.5}, {416, -409.5}};
  const Rings capsule = Offset({line}).offsetLine(10);
  ASSERT_EQ(capsule.size(), 1u);
  EXPECT_EQ(capsule[0].size(), 13u);
  EXPECT_LT(signedArea(capsule[0]), 0);
  EXPECT_EQ(Offset({line}, 6).offsetLine(10)[0].size(), 13u);
  EXPECT_EQ(Offset({{{5, 5}}}).margin(10)[0].size(), 12u);
  EXPECT_EQ(Offset({{{5, 5}}}).padding(10)[0].size(), 1u);

  const Offset box({square});
  EXPECT_EQ(box.offset(0)[0], square);
  EXPECT_NEAR(areaOf(box.offset(-10)), 6400, 0.1);
  EXPECT_NEAR(areaOf(box.margin(10)), 14000 + 100 * 2.94, 15);  // the corners are a little less than a circle
  EXPECT_NEAR(areaOf(box.offsetLine(10)), 14000 + 100 * 2.94 - 6400, 15);
  EXPECT_THAT(box.padding(60), IsEmpty());

  // Two weights with a thin bar between them fall apart, and neither of them is a hole.
  const Offset dumbbell({{{0, 0},
                          {50, 0},
                          {50, 20},
                          {100, 20},
                          {100, 0},
                          {150, 0},
                          {150, 50},
                          {100, 50},
                          {100, 30},
                          {50, 30},
                          {50, 50},
                          {0, 50},
                          {0, 0}}});
  const Rings weights = dumbbell.padding(10);
  ASSERT_EQ(weights.size(), 2u);
  for (const Ring& weight : weights) EXPECT_LT(signedArea(weight), 0);

  EXPECT_THROW(Offset({}), engine::Error);
  EXPECT_THROW(Offset({{{1, 1}, {1, 1}}}), engine::Error);
  EXPECT_THROW(Offset({line}).offsetLine(-1), engine::Error);
  EXPECT_NEAR(degreesToUnits(69.047, "miles"), 1, 1e-9);
  EXPECT_EQ(degreesToUnits(7, "pixels"), 7);
}

TEST(BlobOutlineTest, WalksAroundTheFirstBlob) {
  const auto outline = [](std::string_view pixels, int width) {
    std::vector<bool> mask;
    for (const char pixel : pixels) mask.push_back(pixel == '#');
    return getBlobOutlinePoints(mask, width);
  };
  EXPECT_THAT(outline("....", 2), IsEmpty());
  EXPECT_EQ(outline("#########", 3).size(), 12u);
  const auto middle = outline(".....##..##.....", 4);
  EXPECT_EQ(middle.size(), 8u);
  EXPECT_EQ(middle.front(), (Point{1, 2}));
  EXPECT_EQ(middle.back(), (Point{1, 1}));
  EXPECT_EQ(outline("..##..", 3).size(), 4u);  // the end of a row is no neighbour of the next row's beginning
  EXPECT_EQ(outline("#..#", 2).size(), 4u);    // pixels that touch at a corner are apart
}

TEST(CombinatoricsTest, TakesOneOfEachList) {
  using Lists = std::vector<std::vector<int>>;
  EXPECT_EQ(cartesianProduct(Lists{{1, 2}, {3, 4, 5}}), (Lists{{1, 3}, {2, 3}, {1, 4}, {2, 4}, {1, 5}, {2, 5}}));
  EXPECT_EQ(cartesianProduct(Lists{}).size(), 1u);
  EXPECT_THAT(cartesianProduct(Lists{{1, 2}, {}}), IsEmpty());
}

TEST(MapTest, KeepsANumberForEachTile) {
  engine::Group board;
  board.setPosition(500, 500);
  board.setScale(2);
  Map map(board, {}, {100, 100}, {30, 30});
  EXPECT_EQ(map.columns(), 4);
  const Map::Tile corner = map.getMapCoordinateInPosition({500 - 119, 500 - 119});
  EXPECT_EQ(corner, (Map::Tile{1, 1}));
  EXPECT_EQ(map.getPositionInMapCoordinate(corner), (Point{410, 410}));
  EXPECT_TRUE(map.setValueInMapCoordinate({2, 4}, 7));
  EXPECT_EQ(map.getValueInMapCoordinate({2, 4}), 7);
  EXPECT_FALSE(map.setValueInMapCoordinate({1, 5}, 9));  // it would be the first tile of the next row
  EXPECT_EQ(map.getValueInMapCoordinate({2, 1}), 0);
  EXPECT_FALSE(map.getValueInMapCoordinate({0, 1}));
  map.reset();
  EXPECT_EQ(map.getValueInMapCoordinate({2, 4}), 0);
  const engine::Group other;
  map.setCoordinateSystem(other);
  EXPECT_EQ(&map.getCoordinateSystem(), &other);
  EXPECT_EQ(map.getPositionInMapCoordinate(corner), (Point{-45, -45}));
}

}  // namespace
}  // namespace lib
