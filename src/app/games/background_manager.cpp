#include "app/games/background_manager.hpp"

#include <cmath>

#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/zoom.hpp"
#include "lib/system/random.hpp"

namespace app {
namespace {

struct NextDanceBackground {
  int number = lib::randomInt(1, 2);
};

}  // namespace

BackgroundManager::BackgroundManager(engine::Group& parent) {
  auto& app = lib::app();
  int& next = app.shared<NextDanceBackground>().number;
  const std::string folder = "game_background" + std::to_string(std::exchange(next, 3 - next));
  image_ = app.images->newImageRect(parent, "assets/psd/" + folder + "/images/bg.jpg");
  image_->name = folder;
  const double diagonal = std::hypot(app.screen.rw, app.screen.rh);
  lib::zoomObject(*image_, {diagonal, diagonal}, lib::Fit::zoomEven);
  image_->setPosition(app.screen.cx, app.screen.cy);
}

void BackgroundManager::update(double delta) {
  constexpr double degreesPerSecond = 12;
  image_->rotate(degreesPerSecond * delta / 1000);
}

}  // namespace app
