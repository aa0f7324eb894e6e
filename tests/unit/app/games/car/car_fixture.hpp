#pragma once
// The car game, and a driver who knows only what the screen shows and uses only a finger.

#include "app/screens/loading.hpp"
#include "app/screens/my_scene.hpp"
#include "app/works/cars.hpp"
#include "app_fixture.hpp"
#include "config/start.hpp"

class CarFixture : public AppFixture {
 protected:
  CarFixture() { config::startWith(app::SceneInfo::home().name); }

  /// Opens a road, and returns when the curtain is gone.
  void open(int levelID, int car = 1) {
    ASSERT_TRUE(waitUntil([this] { return !shown("curtain"); }, 5000));
    app::Loading::start(
        [=] { app::gotoScene(app::SceneInfo::car({.levelID = levelID, .work = app::sampleCars().at(car - 1)})); });
    waitForCurtain();
  }
  /// Returns how far along the road the car is.
  double place() { return find("road").toLocal(player::boxOnScreen(find("car")).centre()).x; }

  struct Ride {
    double seconds = 0;
    double cheering = 0;  // ms from the last move to the popup
    int taps = 0;         // on a car that had not moved for two seconds
    int gifts = 0;
    bool arrived = false;
  };
  /// Holds a finger to the right of the car until the ride is over, and closes the gift. Gives up after two minutes.
  Ride drive(double frame = frameTime) {
    const double start = run.now;
    Ride ride;
    down(ahead);
    double lastMove = run.now;
    for (double lastPlace = place(); !isOver() && run.now < start + 120'000;) {
      run.frame(frame);
      if (shown("carGift")) {
        closeGift();
        ++ride.gifts;
        lastMove = run.now;
      } else if (!shown("car")) {
        continue;
      } else if (std::abs(place() - lastPlace) > 100) {
        lastPlace = place();
        lastMove = run.now;
      } else if (run.now > lastMove + 2000 && !isOver()) {
        tapOn("car");
        down(ahead);
        lastMove = run.now;
        ++ride.taps;
      }
    }
    up(ahead);
    ride.arrived = shown("carFinish");
    ride.cheering = run.now - lastMove;
    ride.seconds = (run.now - start) / 1000;
    return ride;
  }
  bool isOver() { return shown("carFinish") || shown("carFail"); }
  /// Lifts the finger that drives, closes the gift and drives on.
  void closeGift(int finger = 1) {
    up(ahead, finger);
    wait(300);
    tapOn("carGift/close");
    ASSERT_TRUE(waitUntil([this] { return !shown("carGift"); }, 1000));
    down(ahead, finger);
  }

  static constexpr engine::Point ahead{1400, 1000};
};
