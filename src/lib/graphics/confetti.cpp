#include "lib/graphics/confetti.hpp"

#include <algorithm>

#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"

namespace lib {
namespace confetti {

constexpr double stepTime = 1000. / 60;  // ms

double anySidewaysSpeed() { return randomInt(-8, 8); }
double anyFall() { return randomInt(8, 20); }

}  // namespace confetti

Confetti::Confetti(engine::Point from, int count) : from_(from), waiting_(count) {
  own(engine::run().events.listen<engine::FrameEvent>([this](auto& frame) {
    if (paused_) return;
    for (due_ += std::min(frame.delta, 250.); due_ >= confetti::stepTime; due_ -= confetti::stepTime) step();
    if (waiting_ == 0 && bits_.empty()) remove();
  }));
}

void Confetti::throwUp() {
  const std::string picture = "assets/images/scene/draw/ribbons/ribbon" + std::to_string(randomInt(1, 6)) + ".png";
  const auto image = add<engine::Image>(engine::run().textures->load(picture));
  image->setPosition(from_);
  bits_.push_back({.image = image,
                   .vx = confetti::anySidewaysSpeed(),
                   .vy = double(randomInt(-20, -8)),
                   .spin = randomInt(-10, 10) * 0.8});
}

void Confetti::step() {
  for (int i = 0; i < 30 && waiting_ > 0; ++i, --waiting_) throwUp();
  if (++steps_ % 50 == 0)
    for (Bit& bit : bits_) bit.vx = confetti::anySidewaysSpeed();
  const auto& screen = app().screen;
  const engine::Bounds field{screen.l - 10, screen.t - 100, screen.r + 10, screen.b + 50};
  std::erase_if(bits_, [&](Bit& bit) {
    fly(bit);
    if (field.contains(bit.image->position())) return false;
    bit.image->remove();
    return true;
  });
}

void Confetti::fly(Bit& bit) {
  const double top = app().screen.t - 10;
  const auto fall = [&] {
    bit.vy = confetti::anyFall();
    bit.boost = 1;
  };
  if (bit.vy < 0) bit.vy += 0.1;
  if (bit.vy >= 0) fall();
  bit.image->translate(bit.vx * 0.2 * bit.boost, bit.vy * bit.boost);
  bit.image->rotate(bit.spin);
  if (bit.image->y() >= top) return;
  bit.image->setY(top);
  fall();
}

}  // namespace lib
