#pragma once
// A strip of landscape that scrolls for ever. It shows one picture several times side by side, so the picture's left
// and right edges must fit together. To let a row of different pictures drift by, such as clouds, use the touch
// component of the same name.
//
//   auto hills = view().add<EndlessMoving>(*this, "assets/images/scene/game/snow_hills.png",
//                                          EndlessMoving::Options{.speed = 2, .dir = -1});
//   hills->setPosition(screen.cx, 1400);

#include <functional>
#include <string>

#include "engine/display/shapes.hpp"
#include "lib/context.hpp"

namespace app {

class EndlessMoving : public engine::Group {
 public:
  struct Options {
    double speed = 0;  // units in a sixtieth of a second
    int dir = 1;       // 1 moves to the right, -1 to the left
  };
  /// The strip's middle lies on its origin. There are three pictures, or as many more as a wide screen needs.
  EndlessMoving(lib::Context& owner, const std::string& pngFileName, Options);

  // These may be changed at any time. The strip also stands still while its owner is paused.
  double speed;
  int dir;
  bool pause = false;
  /// Called after every step with the way that the strip has moved, for what stands in the landscape and moves along.
  std::function<void(double way)> onUpdate;
};

}  // namespace app
