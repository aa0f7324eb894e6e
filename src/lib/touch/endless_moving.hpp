#pragma once
// Lets a row of pictures scroll sideways for ever, such as clouds. The target is the group that holds them. A picture
// that has left the screen comes in again at the other end of the row.
//
//   Component::add<EndlessMoving>(*clouds, {.direction = -1, .speed = 0.5});

#include "lib/touch/component.hpp"

namespace lib {

class EndlessMoving : public Component {
 public:
  static constexpr std::string_view name = "endless_moving";
  struct Options {
    int direction = -1;  // -1 moves to the left, 1 to the right
    double speed = 0;    // units in a sixtieth of a second; the sign does not matter
  };
  EndlessMoving(engine::DisplayObject& target, Options);

  void enable() override;
  bool touch(engine::TouchEvent&) override { return false; }

 private:
  void step(double way);

  const Options options_;
};

}  // namespace lib
