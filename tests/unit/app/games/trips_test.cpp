#include "car_fixture.hpp"
#include "child.hpp"

namespace {

/// A road on which a small game stops the car, and something of its panel.
struct Trip {
  int road;
  const char* panel;
};
void PrintTo(const Trip& trip, std::ostream* out) { *out << "road " << trip.road; }

struct Trips : CarFixture, testing::WithParamInterface<Trip> {};

TEST_P(Trips, AChildInTheSmallGameLeavesNothingBehind) {
  const auto [road, panel] = GetParam();
  open(road);
  open(road);
  const Census before(run);
  for (const unsigned seed : {1, 2, 3}) {
    const engine::Point ahead{1300, 1000};
    down(ahead);
    wait(18'000);
    up(ahead);
    EXPECT_TRUE(shown(panel));
    Child(run, seed).play(road == 22 ? 100 : 30);
    wait(1000);  // the last tap may have led to another screen
    open(road);
    EXPECT_EQ(whatIsStuck(run), "");
    EXPECT_EQ(Census(run), before) << "seed " << seed;
  }
}
INSTANTIATE_TEST_SUITE_P(, Trips,
                         testing::Values(Trip{22, "helm"}, Trip{24, "dial"}, Trip{25, "stone1"}, Trip{26, "goal1"},
                                         Trip{27, "deck"}, Trip{28, "dial"}, Trip{29, "slot1"}));

}  // namespace
