#include "lib/graphics/snow.hpp"

#include <array>

#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"

namespace lib {
namespace {

struct FlakeKind {
  int upToPercent;            // a flake is of the first kind whose number reaches a random one from 1 to 100
  int smallest, largest;      // the size in units
  double fastest;             // units in a sixtieth of a second; the slowest flake falls half as fast
  int leastDrift, mostDrift;  // the same in eighths of a unit
};
constexpr std::array<FlakeKind, 3> flakeKinds{{{74, 15, 20, 8, 0, 8}, {94, 15, 25, 5, 3, 8}, {100, 25, 30, 4, 4, 10}}};
constexpr std::array flakeAlphas{0.2, 0.5, 0.8, 0.9, 0.9};

}  // namespace

Snow::Snow(const SnowSettings& settings)
    : box_(settings.box.value_or(app().screen.bounds())), height_(settings.height.value_or(box_.height())) {
  const auto picture = engine::run().textures->load("assets/images/scene/game/snowflake.png");
  for (int i = 0; i < settings.count; ++i) addFlake(picture);
}

void Snow::addFlake(const engine::TextureRef& picture) {
  const int lot = randomInt(1, 100);
  const FlakeKind& kind = *std::ranges::find_if(flakeKinds, [&](auto& each) { return lot <= each.upToPercent; });
  const double size = randomInt(kind.smallest, kind.largest);
  const auto image = field_->add<engine::Image>(picture, engine::Size{size, size});
  image->setAlpha(flakeAlphas[randomInt(0, flakeAlphas.size() - 1)]);
  image->setX(anyX());
  image->setY(randomInt(box_.yMin, box_.yMax) - 36);
  flakes_.push_back({.image = image.get(),
                     .speed = randomInt(50, 100) * kind.fastest / 100,
                     .drift = randomInt(kind.leastDrift, kind.mostDrift) / 8.0,
                     .top = image->y()});
}

/// Returns a random x, which may lie left of the field, because the wind blows flakes in from there.
double Snow::anyX() const { return randomInt(box_.xMin - 200, box_.xMax); }

void Snow::fall(double milliseconds) {
  for (Flake& flake : flakes_) fall(flake, engine::Run::framesIn(milliseconds));
}

void Snow::fall(Flake& flake, double sixtieths) {
  engine::Point place = flake.image->position();
  if (place.y < box_.yMax) {
    place.y += flake.speed * sixtieths;
  } else {
    place = {anyX(), box_.yMin - 20};
    flake.top = place.y;
    flake.drift = std::abs(flake.drift);
  }
  // The drift turns to the left somewhere past the middle of the fall.
  const double pastMiddle = place.y - flake.top - height_ / 2;
  if (flake.drift > 0 && pastMiddle > 0 && pastMiddle > randomInt(0, 600)) flake.drift = -flake.drift;
  flake.image->setPosition(place.x + flake.drift * sixtieths, place.y);
}

}  // namespace lib
