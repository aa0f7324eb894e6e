#include "app/controls/noise_point.hpp"

#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"

namespace app {
namespace {

engine::TextureRef newNoise() {
  constexpr int width = 256, height = 340;
  engine::Picture picture{width, height, {}};
  for (int i = 0; i < width * height; ++i) {
    const auto grey = static_cast<unsigned char>(engine::run().random());
    picture.pixels.insert(picture.pixels.end(), {grey, grey, grey, 255});
  }
  return engine::run().textures->make(picture);
}

}  // namespace

NoisePoint::NoisePoint() {
  const lib::ScreenBox& screen = lib::app().screen;
  noise_ = add<engine::Image>(newNoise(), engine::Size{screen.rw, screen.rh});
  noise_->setPosition(screen.cx, screen.cy);
  noise_->setAlpha(0.5);
  noise_->setBlend(engine::Blend::multiply);
  line_ = add<engine::Rectangle>(0, screen.cy, 3, screen.rh);
  line_->setAlpha(0.5);
  line_->setVisible(false);
  frames_ = engine::run().events.listen<engine::FrameEvent>([this](engine::FrameEvent& frame) { step(frame.time); });
}

void NoisePoint::step(double now) {
  if (!visible()) return;
  if (now >= nextSwap_) {
    noise_->setScale(-noise_->xScale());  // half a turn looks like another picture
    nextSwap_ = now + 80;
  }
  if (now >= nextLine_) {
    const lib::ScreenBox& screen = lib::app().screen;
    line_->setX(screen.l + lib::randomInt(30, static_cast<int>(screen.rw) - 30));
    lineEnds_ = now + 50;
    nextLine_ = now + lib::randomInt(100, 1000);
  }
  line_->setVisible(now < lineEnds_);
}

}  // namespace app
