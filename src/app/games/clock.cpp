#include "app/games/clock.hpp"

#include "lib/app.hpp"

namespace app {

Clock::Clock(lib::Context& owner, double time) : TimeBar(time), owner_(owner) {
  const auto& screen = lib::app().screen;
  setPosition(screen.cx, screen.t + 100);
}

void Clock::start() {
  frames_ = owner_.eachFrame([this](double milliseconds) {
    if (!stopped_) update(milliseconds);
  });
}

void Clock::timesUp(std::function<void()> finished) {
  if (finished) finished_ = listen<TimeIsUp>([finished = std::move(finished)](auto&) { finished(); });
}

}  // namespace app
