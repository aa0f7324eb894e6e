#include "lib/math/polygon.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/calls.hpp"
#include "lib/math/geometry.hpp"

using engine::Point;
using lib::Polygon;
using testing::ElementsAre;

namespace {

double triangulated(const Polygon& polygon) {
  const auto indices = polygon.triangulate();
  double area = 0;
  for (size_t i = 0; i < indices.size(); i += 3) {
    const Point a = polygon.vertices()[indices[i]], b = polygon.vertices()[indices[i + 1]],
                c = polygon.vertices()[indices[i + 2]];
    EXPECT_GE(lib::det(b - a, c - a), 0);
    area += lib::det(b - a, c - a) / 2;
  }
  return area;
}

TEST(PolygonTest, CleansItsOutline) {
  const Polygon square(std::vector<Point>{{0, 0}, {5, 0}, {10, 0}, {10, 10}, {0, 10}});
  EXPECT_THAT(square.vertices(), ElementsAre(Point{0, 10}, Point{0, 0}, Point{10, 0}, Point{10, 10}));
  EXPECT_EQ(square.area(), 100);
  EXPECT_EQ(Polygon(std::vector<Point>{{0, 10}, {10, 10}, {10, 0}, {0, 0}}).area(), 100);
  EXPECT_TRUE(square.contains({5, 5}));
  EXPECT_FALSE(square.contains({15, 5}));
  EXPECT_FALSE(square.contains({-5, 10}));  // a corner on the ray counts once

  EXPECT_FALSE(Polygon(std::vector<Point>{{0, 0}, {1, 1}, {2, 2}, {3, 3}}).isLegal());
  EXPECT_FALSE(Polygon(std::vector<Point>{{0, 0}, {10, 10}, {10, 0}, {0, 10}}).isLegal());
  EXPECT_FALSE(Polygon({}).isLegal());
  EXPECT_FALSE(Polygon({}).contains({}));
}

TEST(PolygonTest, TrianglesCoverIt) {
  EXPECT_EQ(triangulated(Polygon(std::vector<Point>{{0, 0}, {10, 0}, {0, 10}})), 50);
  EXPECT_EQ(triangulated(Polygon(std::vector<Point>{{0, 0}, {20, 0}, {20, 10}, {10, 10}, {10, 20}, {0, 20}})), 300);
  std::vector<Point> star;
  for (int i = 0; i < 400; ++i) {
    const double angle = i * 0.0157, radius = i % 2 ? 300 : 30 + i % 7 * 20;
    star.push_back({radius * std::cos(angle), radius * std::sin(angle)});
  }
  const Polygon polygon(star);
  EXPECT_NEAR(triangulated(polygon), polygon.area(), 1e-6);

  const Polygon pinched(std::vector<Point>{{0, 0}, {10, 0}, {5, 5}, {10, 10}, {0, 10}, {5, 5}});
  EXPECT_TRUE(pinched.isLegal());  // touching is no crossing
  EXPECT_TRUE(pinched.triangulate().empty());
}

TEST(GeometryTest, FindsWhereSegmentsMeet) {
  struct {
    Point a, b, c, d;
    std::optional<Point> where;
  } const cases[] = {
      {{0, 0}, {10, 10}, {0, 10}, {10, 0}, Point{5, 5}},
      {{0, 0}, {10, 0}, {5, 0}, {5, 10}, Point{5, 0}},
      {{0, 0}, {10, 0}, {0, 1}, {10, 1}, {}},
      {{0, 0}, {0, 10}, {0, 5}, {0, 20}, Point{0, 5}},
      {{0, 0}, {0, 10}, {0, 11}, {0, 20}, {}},
      {{0, 0}, {10, 0}, {11, -1}, {11, 1}, {}},
  };
  for (const auto& [a, b, c, d, where] : cases) EXPECT_EQ(lib::findIntersection(a, b, c, d), where);
}

}  // namespace
