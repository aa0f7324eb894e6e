#include "app/games/background_manager.hpp"

#include <cmath>

#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/zoom.hpp"

namespace app {
namespace {

struct NextDanceBackground {
  int number = lib::randomInt(1, 2);
  std::string folder() const { return "game_background" + std::to_string(number); }
};

}  // namespace

BackgroundManager::BackgroundManager(engine::Group& parent) {
  auto& app = lib::app();
  auto& next = app.shared<NextDanceBackground>();
  image_ = app.images->newImageRect(parent, "assets/psd/" + next.folder() + "/images/bg.jpg");
  image_->name = next.folder();
  next.number = 3 - next.number;
  const double diagonal = std::hypot(app.screen.rw, app.screen.rh);
  lib::zoomObject(*image_, {diagonal, diagonal}, lib::Fit::zoomEven);
  image_->setPosition(app.screen.cx, app.screen.cy);
}

void BackgroundManager::update(double delta) {
  constexpr double degreesPerSecond = 12;
  image_->rotate(degreesPerSecond * delta / 1000);
}

}  // namespace app
