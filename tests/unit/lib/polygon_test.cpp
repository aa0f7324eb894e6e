#include "lib/math/polygon.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <ctime>

#include "engine/core/calls.hpp"
#include "lib/math/bezier.hpp"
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

TEST(PolygonTest, TriangulatesThousandsOfCornersAtOnce) {
  // A narrow zigzag can only be cut from its ends. Looking at every corner again after each cut would take seconds.
  constexpr int corners = 5000;
  std::vector<Point> zigzag;
  for (int i = 0; i < corners; ++i) {
    const int along = std::min(i, corners - 1 - i);
    zigzag.push_back({along * 10.0, (along % 2 ? 300.0 : 0.0) + (i < corners / 2 ? 0 : 20)});
  }
  const Polygon polygon(zigzag);
  const auto begin = std::clock();
  EXPECT_EQ(polygon.triangulate().size(), 3 * (corners - 2));
  EXPECT_LT(double(std::clock() - begin) / CLOCKS_PER_SEC, 0.5);
}

TEST(PolygonTest, MovesTurnsAndGrowsAboutItsCentre) {
  Polygon box(std::vector<Point>{{0, 0}, {10, 0}, {10, 20}, {0, 20}});
  EXPECT_NEAR(box.centroid().y, 10, 1e-9);
  box.move(5, 0);
  box.rotate(90);
  EXPECT_NEAR(box.bbox().xMax, 20, 1e-9);
  box.scale(2);
  EXPECT_NEAR(box.bbox().yMin, 0, 1e-9);
  EXPECT_NEAR(box.area(), 800, 1e-9);
  box.scale(0.5, Point{0, 0});
  EXPECT_NEAR(box.centroid().x, 5, 1e-9);
}

TEST(PolygonTest, SplitsIntoConvexPieces) {
  const Polygon hook(std::vector<Point>{{0, 0}, {20, 0}, {20, 10}, {10, 10}, {10, 20}, {0, 20}});
  EXPECT_FALSE(hook.isConvex());
  const auto pieces = hook.splitConvex();
  ASSERT_EQ(pieces.size(), 2u);
  EXPECT_TRUE(pieces[0].isConvex() && pieces[1].isConvex());
  EXPECT_EQ(pieces[0].area() + pieces[1].area(), 300);
  EXPECT_EQ(pieces[0].mergedWith(pieces[1])->area(), 300);
  EXPECT_FALSE(hook.mergedWith(Polygon(std::vector<Point>{{40, 0}, {50, 0}, {50, 10}})));
}

TEST(PolygonTest, TellsWhereALineMeetsItsEdges) {
  const Polygon square(std::vector<Point>{{0, 0}, {10, 0}, {10, 10}, {0, 10}});
  EXPECT_THAT(square.intersectionsWithRay({5, 5}, {1, 0}), testing::UnorderedElementsAre(-5, 5));
  EXPECT_EQ(square.intersectsRay({5, 5}, {1, 0}), -5);
  EXPECT_FALSE(square.intersectsRay({5, 15}, {1, 0}));
  EXPECT_THAT(square.intersectionsWithRay({0, 0}, {2, 0}), testing::Contains(5));  // along an edge
}

TEST(BezierTest, KeepsItsFormThroughItsRefinements) {
  using lib::Bezier;
  Bezier bend({{0, 0}, {10, 0}, {10, 10}});
  const Point middle{7.5, 2.5};
  EXPECT_EQ(bend.eval(0.5), middle);
  EXPECT_EQ(lib::pointOnBend({0, 0}, {10, 0}, {10, 10}, 0.5), middle);
  EXPECT_EQ(lib::pointOnBend({0, 0}, {10, 0}, {10, 10}, 1), (Point{10, 10}));
  EXPECT_EQ(bend.derivation().eval(0), (Point{20, 0}));
  bend.degreeUp();
  EXPECT_LT(lib::distance(bend.eval(0.5), middle), 1e-9);
  bend.subdivide();
  EXPECT_EQ(bend.degree(), 7);
  EXPECT_LT(lib::distance(bend.controlPoints[3], middle), 1e-9);
  EXPECT_THROW((void)bend.eval(1.1), engine::Error);

  Bezier line({{0, 0}, {3, 0}});
  line.degreeUp();
  EXPECT_THAT(line.controlPoints, ElementsAre(Point{0, 0}, Point{1.5, 0}, Point{3, 0}));

  const Bezier arch({{0, 0}, {0, 100}, {100, 100}, {100, 0}});
  const auto polygon = arch.polygon(), samples = lib::sampleCurve(arch.controlPoints, 1000);
  EXPECT_EQ(polygon.size(), 32u);
  for (const Point corner : polygon)
    EXPECT_TRUE(std::ranges::any_of(samples, [&](Point p) { return lib::distance(p, corner) < 0.7; }));
  EXPECT_EQ(samples.size(), 1000u);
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
      {{0, 0.1}, {0.1, 0.6}, {0.2, 1.1}, {0.3, 1.6}, {}},  // apart on one line, though rounding says that they cross
      {{0, 0}, {8, 4}, {4, 2}, {12, 6}, Point{4, 2}},
  };
  for (const auto& [a, b, c, d, where] : cases) EXPECT_EQ(lib::findIntersection(a, b, c, d), where);
}

}  // namespace
