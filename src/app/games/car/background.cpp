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
  addSun();
  addClouds();
}

void Background::addSun() {
  const lib::ScreenBox& screen = lib::app().screen;
  const auto sun = lib::app().images->newImageRect(*cloud1, "assets/images/scene/game/sun.png");
  sun->setPosition(screen.r - 300, screen.t + 330);
}

void Background::addClouds() {
  // A tall screen has room for more than one row above the hills.
  constexpr double rowHeight = 600, hilltops = 900, distance = 800;
  const double top = lib::app().screen.t;
  const int rows = std::max(1, int((hilltops - top) / rowHeight));
  constexpr int pictures = 4;
  for (int picture = 0; picture < pictures; ++picture) {  // those of one picture are drawn at once
    const std::string path = "assets/images/scene/game/yun-" + std::to_string(picture + 1) + ".png";
    for (int row = 0; row < rows; ++row) {
      for (double x = xMin_ + picture * distance; x <= xMax_; x += pictures * distance) {
        const auto image = lib::app().images->newImageRect(*cloud1, path);
        image->setScale(0.6);
        image->setPosition(x, top + row * rowHeight + lib::randomInt(100, 600));
        clouds_.push_back({image, randomSpeed()});
      }
    }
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
