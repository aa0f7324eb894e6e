#pragma once
// Many small pictures that come out of one spot, fly, grow and fade: smoke, drops, dust.
//
//   auto smoke = car.add<lib::Particles>(puff, 100);
//   smoke->rate = 40;
//   ...
//   smoke->comeFrom(*chimney);     // in every frame, because the chimney moves
//   smoke->update(milliseconds);
//
// They fly in the group's own coordinates, so what has left a chimney stays behind when the car drives on, and scaling
// the group scales sizes and speeds alike. The group counts as empty when others measure their bounds. All pictures are
// made once, and all particles that show the same one are a single draw call.

#include <limits>
#include <string>
#include <vector>

#include "engine/display/shapes.hpp"

namespace lib {

/// How particles begin and what becomes of them. Speeds and changes are per second. What has a "spread" begins at a
/// random value between the given one and that much more.
struct ParticleType {
  std::vector<std::string> pictures;  // files; each particle shows one of them
  engine::Size size{128, 128};        // at the scale 1
  engine::Color color = {};
  engine::Blend blend = {};
  double life = 1000;  // ms

  double speed = 0, speedSpread = 0;
  double speedChange = 0;      // as a share of the present speed: at -3 it has nearly stopped after a second
  double directionSpread = 0;  // in degrees, half of them to each side
  double weight = 0;           // pulls down by 1000 units a second for each second; below 0 it rises
  double rotationSpread = 0;   // in degrees

  double scale = 1, scaleSpread = 0, growth = 0, largestScale = std::numeric_limits<double>::infinity();
  /// The alpha rises by `fadeIn` up to its largest value and, once `fadeOutDelay` ms have passed, falls by `fadeOut`.
  double alpha = 1, alphaSpread = 0, largestAlpha = 1, fadeIn = 0, fadeOut = 0, fadeOutDelay = 0;
};

class Particles : public engine::Group {
 public:
  /// Makes room for so many particles. When all are in the air, the oldest one begins anew.
  Particles(ParticleType, int most);
  const char* kind() const override { return "particles"; }

  /// Is read for each new particle, so that a change counts from the next one on. Pictures and blending stay the same.
  ParticleType type;
  /// How many particles begin in a second.
  double rate = 0;
  /// Where they begin, in the group's coordinates, and where they fly to, in degrees clockwise from straight up.
  engine::Point origin;
  double direction = 0;
  /// Takes both from an object anywhere on the screen: from its origin, towards its top.
  void comeFrom(const engine::DisplayObject& nozzle);

  /// Lets one particle begin, besides those of the rate.
  void emit();
  /// Lets time pass. Particles stand still while nobody calls this.
  void update(double milliseconds);

 private:
  struct Particle {
    engine::Image* image;
    double age = std::numeric_limits<double>::infinity();  // ms, and infinite while it waits for its turn
    engine::Point velocity = {};
    engine::Size size = {};
    double scale = 0, alpha = 0;
  };
  /// All particles with the same picture, in a ring.
  struct Ring {
    std::vector<Particle> particles;
    size_t next = 0;
  };
  void fly(Particle&, double milliseconds) const;
  static void show(Particle&);
  static void hide(Particle&);

  std::vector<Ring> rings_;  // one for each picture
  double due_ = 0;           // the fraction of a particle that is carried over to the next update
};

}  // namespace lib
