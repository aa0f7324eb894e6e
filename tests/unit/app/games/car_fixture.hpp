#pragma once
// The car game, and a driver who knows only what the screen shows and uses only a finger.

#include "app/screens/loading.hpp"
#include "app/screens/my_scene.hpp"
#include "app_fixture.hpp"
#include "config/start.hpp"

class CarFixture : public AppFixture {
 protected:
  CarFixture() { config::startWith(app::SceneInfo::home().name); }

  /// Opens a road, and returns when the curtain is gone.
  void open(int levelID, int car = 1) {
    app::Loading::start([=] { app::gotoScene(app::SceneInfo::car({levelID, car})); });
    while (!shown("car") || shown("curtain")) run.frame();
  }
  /// Returns how far along the road the car is.
  double place() { return shown("road")->toLocal(player::boxOnScreen(*shown("car")).centre()).x; }

  struct Ride {
    double seconds = 0;
    int taps = 0;  // on a car that had not moved for a second
  };
  /// Holds a finger to the right of the car until the ride is over. Gives up after two minutes.
  Ride drive(double frame = frameTime) {
    const double start = run.now;
    Ride ride;
    const engine::Point ahead{1400, 1000};
    down(ahead);
    for (double lastPlace = place(), lastMove = run.now; !shown("curtain") && run.now < start + 120'000;) {
      run.frame(frame);
      if (!shown("car")) continue;
      if (std::abs(place() - lastPlace) > 100) {
        lastPlace = place();
        lastMove = run.now;
      } else if (run.now > lastMove + 1000) {
        tapOn("car");
        down(ahead);
        lastMove = run.now;
        ++ride.taps;
      }
    }
    up(ahead);
    ride.seconds = (run.now - start) / 1000;
    return ride;
  }
};
