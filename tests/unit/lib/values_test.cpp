#include <gmock/gmock.h>

#include <set>

#include "app/works/course.hpp"
#include "engine/display/shapes.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/color.hpp"
#include "lib/math/geometry.hpp"
#include "lib/math/mass_center.hpp"
#include "lib/math/numbers.hpp"

namespace {

TEST(Angles, FoldIntoHalfATurn) {
  for (const auto& [degrees, folded] :
       {std::pair{190, -170}, {-190, 170}, {540, 180}, {-540, -180}, {360, 0}, {180, 180}, {-180, -180}, {-750, -30}})
    EXPECT_EQ(lib::angleTranslate(degrees), folded) << degrees;
  EXPECT_EQ(lib::angleOf({}, {0, 10}), 90);
  const auto turned = lib::rotateAboutPoint({2, 1}, {1, 1}, 90);
  EXPECT_NEAR(turned.x, 1, 1e-12);
  EXPECT_NEAR(turned.y, 2, 1e-12);
}

TEST(Angles, LieBetweenTwoWays) {
  EXPECT_NEAR(lib::angleAt({1, 1}, {0, 2}, {0, 0}), 90, 1e-12);
  EXPECT_EQ(lib::angleAt({}, {3, 0}, {-7, 0}), 180);
  EXPECT_TRUE(std::isnan(lib::angleAt({1, 1}, {1, 1}, {0, 0})));
}

TEST(Numbers, TellTheirLimits) {
  EXPECT_TRUE(lib::clamp2(0, 0, 10).atLimit && !lib::clamp2(5, 0, 10).atLimit);
  EXPECT_EQ(lib::clamp2(11, 0, 10).value, 10);
  EXPECT_TRUE(lib::equalToZero(-1e-8) && !lib::equalToZero(1e-7));
}

TEST(MassCenter, LiesNearerToTheHeavyBody) {
  const auto stage = std::make_shared<engine::Group>();
  engine::Physics physics;
  physics.start();
  const auto ball = [&](double x, double density) {
    return physics.addBody(*stage->add<engine::Circle>(x, 50, 40), engine::BodyKind::dynamic,
                           {{.density = density, .radius = 40}});
  };
  const engine::Point centre = lib::getMassCenter({ball(100, 3), ball(500, 1)});
  EXPECT_LT(lib::distance(centre, {200, 50}), 0.01);
  EXPECT_ANY_THROW(lib::getMassCenter({}));
}

TEST(Boxes, AreKeptInsideOthers) {
  const engine::Bounds room{0, 0, 100, 100};
  EXPECT_EQ(lib::clampBoxInToBox({-10, 90, 10, 110}, room), (engine::Point{10, 90}));
  EXPECT_EQ(lib::clampBoxInToBox({20, -50, 40, 150}, room), (engine::Point{30, 100}));
  EXPECT_TRUE(lib::checkBoxInBox(room, room));
  EXPECT_TRUE(lib::checkBoxIntersection(room, {100, 100, 200, 200}));
  EXPECT_FALSE(lib::checkBoxIntersection(room, {0, 101, 100, 200}));
}

TEST(HexColor, ReadsSixOrEightDigits) {
  EXPECT_EQ(lib::hexColor("#000000"), (engine::Color{0, 0, 0, 1}));
  EXPECT_EQ(lib::hexColor("FF0000aa"), (engine::Color{1, 0, 0, 170 / 255.0F}));
  EXPECT_ANY_THROW(lib::hexColor("#00x000"));
}

TEST(Courses, ComeInOrderAndByChanceNeverTwice) {
  engine::Run run({.windowless = true, .width = 96, .height = 128});
  const auto all = app::allCourses();
  ASSERT_GT(all.size(), 5);
  EXPECT_TRUE(all.front().isFree());
  EXPECT_TRUE(std::ranges::is_sorted(all, std::less(), &app::Course::id));
  std::set<std::string> folders;
  for (auto& source : app::randomCourses(99)) folders.insert(source.folder);
  EXPECT_EQ(folders.size(), all.size() - 1);
  EXPECT_EQ(app::randomCourses(4).size(), 4);
  EXPECT_NE(lib::getUID(12), lib::getUID(12));
}

}  // namespace
