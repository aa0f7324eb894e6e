#include "app/games/car/road.hpp"
#include "car_fixture.hpp"

namespace {

struct Roads : CarFixture, testing::WithParamInterface<int> {};

TEST_P(Roads, CanBeDrivenToTheirEnd) {
  constexpr int cars = 6;
  open(GetParam(), 1 + GetParam() % cars);
  const Ride ride = drive();
  EXPECT_TRUE(ride.arrived);
  EXPECT_GT(ride.seconds, 20);
  EXPECT_LT(ride.seconds, 70);
  EXPECT_LE(ride.taps, 3);
}
INSTANTIATE_TEST_SUITE_P(, Roads, testing::Range(1, 22));

struct RoadPieces : AppFixture {};

TEST_F(RoadPieces, HaveNothingWiderThanTheirGroundWhereTheNextOneBegins) {
  lib::Context context;
  for (const std::string& name : app::carLevels()) {
    const auto parent = run.stage->add<engine::Group>();
    levels::LevelScene scene(context, *parent, app::roadOptions());
    const double right = scene.add(name, {}, "road");
    EXPECT_NEAR(scene.manager().grounds->localBounds().xMax, right, 1) << name;
  }
}

}  // namespace
