#include "app/games/car/car.hpp"
#include "car_fixture.hpp"
#include "child.hpp"
#include "lib/math/geometry.hpp"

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
    if (shown("gate")) {
      tapOn("gate/close");
      wait(1000);
    }
    open(road);
    EXPECT_EQ(whatIsStuck(run), "");
    EXPECT_EQ(Census(run), before) << "seed " << seed;
  }
}
INSTANTIATE_TEST_SUITE_P(, Trips,
                         testing::Values(Trip{22, "helm"}, Trip{24, "dial"}, Trip{25, "stone1"}, Trip{26, "goal1"},
                                         Trip{27, "deck"}, Trip{28, "dial"}, Trip{29, "slot1"}));

/// A child who has no patience: it tries everything the wrong way first, drives back after each ride, and wants to go
/// on.
struct ImpatientChild : CarFixture {
  using Point = engine::Point;

  bool hasTheCar() {
    const auto* car = dynamic_cast<app::Car*>(shown("car"));
    return car && car->isControllable();
  }
  void hold(Point at, double milliseconds) {
    down(at);
    wait(milliseconds);
    up(at);
  }

  /// Turns the crank for so many ms, or until its panel has gone: clockwise with 1, the other way with -1.
  void crank(int direction, double milliseconds) {
    const Point centre = player::boxOnScreen(*shown("dial")).centre();
    Point handle = player::boxOnScreen(*shown("handle")).centre();
    down(handle);
    for (const double end = run.now + milliseconds; run.now < end && shown("dial");)
      move(handle = lib::rotateAboutPoint(handle, centre, direction * 10));
    up(handle);
  }
  void turnCrank() {
    crank(-1, 10'000);
    crank(1, 10'000);
  }

  /// Turns the wheel to the left, and then to the right until the ferry has landed.
  void steer() {
    for (const auto& [x, milliseconds] : {std::pair{656, 3000}, {880, 10'000}}) {
      down({768, 1694});
      glide({768, 1694}, Point(x, 1744));
      std::ignore = waitUntil([this] { return !shown("helm"); }, milliseconds);
      up(Point(x, 1744));
      wait(500);  // the wheel turns back by itself
    }
  }

  /// Calls the lift, and wants to go down again as soon as it has arrived.
  void takeLift() {
    tapOn("up");
    wait(1900);
    while (shown("down")) tapOn("down");
  }

  /// Tries each thing of the strip in each place.
  void fill(const std::vector<Point>& places) {
    for (const Point place : places)
      for (const double x : {183, 463, 743, 1023, 1303}) {
        drag({x, 1893}, place, 18);
        wait(1000);
      }
  }
  void fillBridge() { fill({{693, 1487}, {953, 1487}, {1213, 1487}}); }
  void fillEasels() { fill({{517, 1090}, {778, 1090}, {1040, 1090}}); }
  void fillGate() { fill({{435, 1004}, {778, 771}, {1121, 1004}}); }
};

/// What stops the car on a road, in this order: something of its panel, and how the child plays with it.
struct Stop {
  const char* panel;
  void (ImpatientChild::*play)();
};
struct RoadWithStops {
  int road;
  std::vector<Stop> stops;
};
void PrintTo(const RoadWithStops& road, std::ostream* out) { *out << "road " << road.road; }

struct ImpatientChildOn : ImpatientChild, testing::WithParamInterface<RoadWithStops> {};

TEST_P(ImpatientChildOn, ArrivesWithItsGift) {
  const auto& [road, stops] = GetParam();
  open(road);
  for (const auto& [panel, play] : stops) {
    down(ahead);
    ASSERT_TRUE(waitUntil([&] { return shown(panel); }, 30'000)) << panel;
    up(ahead);
    wait(1500);
    (this->*play)();
    ASSERT_TRUE(waitUntil([this] { return hasTheCar(); }, 10'000)) << panel;
    hold({100, 1000}, 4000);
    ASSERT_FALSE(isOver()) << "who drives back after the " << panel << " falls";
  }
  const Ride ride = drive();
  EXPECT_TRUE(ride.arrived);
  EXPECT_EQ(ride.gifts, 1);
}
INSTANTIATE_TEST_SUITE_P(
    , ImpatientChildOn,
    testing::Values(RoadWithStops{22, {{"helm", &ImpatientChild::steer}, {"dial", &ImpatientChild::turnCrank}}},
                    RoadWithStops{23, {}}, RoadWithStops{24, {{"dial", &ImpatientChild::turnCrank}}},
                    RoadWithStops{25, {{"toys", &ImpatientChild::fillBridge}}},
                    RoadWithStops{26, {{"toys", &ImpatientChild::fillEasels}}},
                    RoadWithStops{27, {{"up", &ImpatientChild::takeLift}}},
                    RoadWithStops{28, {{"dial", &ImpatientChild::turnCrank}}},
                    RoadWithStops{29, {{"toys", &ImpatientChild::fillGate}}}, RoadWithStops{30, {}}));

}  // namespace
