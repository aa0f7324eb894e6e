#include "app/games/car/background.hpp"

#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"

namespace app {

Background::Background(engine::Group& group) : cloud1(group.add<engine::Group>()) {
  lib::addFullScreenColorBackground(group, {0.737, 0.902, 0.996})->toBack();
  const lib::ScreenBox& screen = lib::app().screen;
  xMin_ = std::ceil(screen.l - screen.rw);
  xMax_ = std::ceil(screen.r + screen.rw);
  constexpr int pictures = 4;
  constexpr double distance = 800;
  for (double x = xMin_; x <= xMax_; x += distance) {
    const std::string number = std::to_string(clouds_.size() % pictures + 1);
    const auto image = lib::app().images->newImageRect(*cloud1, "assets/images/scene/game/yun-" + number + ".png");
    image->setScale(0.6);
    image->setPosition(x, lib::randomInt(int(screen.t) + 100, int(screen.t) + 600));
    clouds_.push_back({image, randomSpeed()});
  }
}

double Background::randomSpeed() { return 0.1 * lib::randomInt(2, 4); }

void Background::addToCamera(lib::Camera& camera) const {
  camera.addLayer("cloud1", cloud1, {.moveRatio = 0.02, .lockY = true});
}

void Background::update(double delta) {
  for (auto& [image, speed] : clouds_) {
    image->translate(speed * delta * 60 / 1000, 0);
    if (image->contentBounds().xMin <= xMax_) continue;
    image->setX(cloud1->toLocal({xMin_, 0}).x);
    speed = randomSpeed();
  }
}

}  // namespace app
