#pragma once
// The time that is left: a bar that empties from the left, with a clock riding on its edge.
//
//   bar->listen<TimeBar::TimeIsUp>([this](auto&) { finish(); });
//   bar->update(delta);    // in every frame that counts

#include "engine/display/shapes.hpp"

namespace app {

/// All times are in ms.
class TimeBar : public engine::Group {
 public:
  /// Dispatched once, by the update that uses the time up.
  struct TimeIsUp {};

  explicit TimeBar(double totalTime);

  void setTotalTime(double time);
  /// Lets time pass. Does nothing once the time is up.
  void update(double delta);
  /// Fills the bar again.
  void reset();

 private:
  void show();

  std::shared_ptr<engine::Container> container_;
  std::shared_ptr<engine::Image> bar_, clock_;
  double totalTime_, timePast_ = 0;
  bool timeIsUp_ = false;
};

}  // namespace app
