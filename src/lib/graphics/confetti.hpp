#pragma once
// A burst of paper ribbons that fly up from a point and rain down over the screen. It removes itself with the last one.

#include <vector>

#include "engine/display/shapes.hpp"

namespace lib {

class Confetti : public engine::Group {
 public:
  /// The parent must not be transformed. The burst begins at once.
  Confetti(engine::Point from, int count);
  const char* kind() const override { return "confetti"; }

  void setPause(bool pause) { paused_ = pause; }

 private:
  struct Bit {
    std::shared_ptr<engine::Image> image;
    double vx, vy, spin;  // units and degrees in a step
    double boost = 8;     // multiplies the speed while it rises
  };
  void throwUp();
  void step();
  void fly(Bit&);

  const engine::Point from_;
  int waiting_;
  int steps_ = 0;
  double due_ = 0;
  bool paused_ = false;
  std::vector<Bit> bits_;
};

}  // namespace lib
