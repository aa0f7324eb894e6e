#pragma once
// A field of falling snowflakes. They are made once: one that reaches the ground comes in again at the top.

#include <optional>
#include <vector>

#include "engine/display/shapes.hpp"
#include "lib/graphics/weather.hpp"

namespace lib {

struct SnowSettings {
  int count = 200;
  std::optional<engine::Bounds> box = {};  // the field in local coordinates; by default the screen
  /// A flake turns to the left somewhere past the middle of this height. By default it is the field's.
  std::optional<double> height = {};
};

class Snow : public Weather {
 public:
  explicit Snow(const SnowSettings& = {});
  const char* kind() const override { return "snow"; }

 private:
  struct Flake {
    engine::Image* image;
    double speed, drift;  // units in a sixtieth of a second
    double top;           // the y at which its fall began
  };
  void addFlake(const engine::TextureRef&);
  void fall(double milliseconds) override;
  void fall(Flake&, double sixtieths);
  double anyX() const;

  const engine::Bounds box_;
  const double height_;
  std::vector<Flake> flakes_;
};

}  // namespace lib
