#include "car_fixture.hpp"

namespace {

struct Roads : CarFixture, testing::WithParamInterface<int> {};

TEST_P(Roads, CanBeDrivenToTheirEnd) {
  open(GetParam());
  const Ride ride = drive();
  EXPECT_GT(ride.seconds, 12);
  EXPECT_LT(ride.seconds, 70);
  EXPECT_LE(ride.taps, 3);
}
INSTANTIATE_TEST_SUITE_P(, Roads, testing::Range(1, 21));

}  // namespace
