/*
 * Counts time up to a total and draws what is left. The changes of time all end in `show`, which
 * works out the picture from `timePast_` and `totalTime_` alone.
 */
#include "app/games/time_bar.hpp"

#include "lib/app.hpp"
#include "lib/graphics/images.hpp"

namespace app {

TimeBar::TimeBar(double totalTime) : totalTime_(totalTime) {
  const std::string folder = "assets/images/scene/game/time_bar/";
  const lib::Images& images = *lib::app().images;
  name = "timeBar";
  const auto frame = images.newImageRect(*this, folder + "time_bar_frame.png");
  container_ = add<engine::Container>(0, 0);
  bar_ = images.newImageRect(*container_, folder + "time_bar.png");
  bar_->name = "bar";
  container_->setSize(bar_->width(), frame->height());
  clock_ = images.newImageRect(*this, folder + "clock.png");
  clock_->name = "clock";
  show();
}

void TimeBar::setTotalTime(double time) {
  totalTime_ = time;
  show();
}

void TimeBar::update(double delta) {
  if (timeIsUp_) return;
  timePast_ += delta;
  timeIsUp_ = timePast_ >= totalTime_;
  show();
  // The flag is set and the bar drawn before this, so a listener may call `reset` and nothing here
  // undoes it.
  if (timeIsUp_) dispatch(TimeIsUp{});
}

void TimeBar::reset() {
  timeIsUp_ = false;
  timePast_ = 0;
  show();
}

/// The bar stands still on the screen while its clipping window slides off to the right.
void TimeBar::show() {
  // A total of 0 takes the second branch, so there is no division by 0.
  const double share = timePast_ < totalTime_ ? timePast_ / totalTime_ : 1;
  // With a bar 300 wide and half the time gone, the window moves to 151, the bar inside it to
  // -151, and the clock to x 1.
  const double way = share * (bar_->width() + 2);
  container_->setX(way);
  bar_->setX(-way);
  clock_->setPosition(way - bar_->width() / 2, -8);
}

}  // namespace app
