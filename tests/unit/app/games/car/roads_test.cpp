#include "app/games/car/road.hpp"
#include "car_fixture.hpp"
#include "lib/sound/sound_set.hpp"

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

TEST_F(RoadPieces, LetTheirSnowballsLieStillUntilTheCarComes) {
  const lib::SoundSet sounds("car");
  for (int piece = 1; piece <= 20; ++piece) {
    lib::Context context;
    const auto parent = run.stage->add<engine::Group>();
    levels::LevelScene scene(context, *parent, app::roadOptions());
    scene.add("level" + std::to_string(piece), {}, "road");
    scene.begin();
    std::map<engine::DisplayObject*, engine::Point> places;
    for (const auto& sprite : scene.manager().allSprites()) places[sprite.get()] = sprite->position();
    wait(1000);
    for (const auto& [sprite, place] : places) {
      EXPECT_NEAR(sprite->x(), place.x, 5) << "piece " << piece << ", " << place.y;
      EXPECT_NEAR(sprite->y(), place.y, 5) << "piece " << piece << ", " << place.x;
    }
  }
}

}  // namespace
