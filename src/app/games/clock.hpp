#pragma once
// A time bar that runs by itself, at the top of the screen.
//
//   auto clock = view().add<Clock>(*this, 60000);
//   clock->timesUp([this] { finish(); });
//   clock->start();

#include "app/games/time_bar.hpp"
#include "lib/context.hpp"

namespace app {

/// All times are in ms. The clock also stands still while its owner is paused.
class Clock : public TimeBar {
 public:
  Clock(lib::Context& owner, double time);

  void start();
  /// Time spent between these two does not count.
  void pause() { stopped_ = true; }
  void resume() { stopped_ = false; }
  /// Names what happens once the time is up, in place of what was named before. An empty function changes nothing.
  void timesUp(std::function<void()> finished);
  /// Stops the clock until it is started again. The bar stays on the screen.
  void removeSelf() { frames_.cancel(); }

 private:
  lib::Context& owner_;
  bool stopped_ = false;
  engine::ScopedSubscription frames_, finished_;
};

}  // namespace app
