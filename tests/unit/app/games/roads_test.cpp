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
INSTANTIATE_TEST_SUITE_P(, Roads, testing::Range(1, 21));

}  // namespace
