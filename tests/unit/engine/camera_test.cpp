#include <gtest/gtest.h>

#include "engine/device/camera_image.hpp"
#include "engine/device/device.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/run.hpp"
#include "outside.hpp"
#include "photos.hpp"

namespace {

struct CameraTest : testing::Test {
  using Side = engine::Camera::Side;

  CameraTest() {
    live->listen<engine::CameraFailed>([this](auto&) { ++failures; });
  }
  bool framesUntil(const std::function<bool()>& done) {
    return eventually([&] {
      run.frame();
      return done();
    });
  }
  bool shows(Side side) {
    live->show(side);
    return framesUntil([&] { return live->hasPicture() || failures > 0; }) && failures == 0;
  }
  engine::Picture seen() { return run.renderer->picture(*live, live->contentBounds(), 0.25); }

  Setting sources{"PAPER_FRIENDS_CAMERA", ""};
  engine::Run run{{.windowless = true, .width = 48, .height = 64}};
  engine::Camera& camera = *run.device->camera;
  const std::shared_ptr<engine::CameraImage> live = run.stage->add<engine::CameraImage>(400, 400);
  int failures = 0;
};

TEST_F(CameraTest, MirrorsTheFrontCameraAndCropsThePictureToItsBox) {
  engine::Picture wide = fourColours(120, 40);
  for (size_t i = 0; i < wide.pixels.size(); i += 4)
    if (const int x = i / 4 % 120; x < 36 || x >= 84) std::memset(&wide.pixels[i], 255, 4);
  const std::string file = run.files->path("wide.png");
  ASSERT_TRUE(engine::writePng(file, wide));
  sources.set("filesrc location=" + file + "; filesrc location=" + file);
  EXPECT_EQ(camera.count(), 2);

  ASSERT_TRUE(shows(Side::front));
  EXPECT_EQ(quarters(seen(), 0.48), "gryb");
  ASSERT_TRUE(shows(Side::back));
  EXPECT_EQ(quarters(seen(), 0.48), "rgby");
}

TEST_F(CameraTest, KeepsThePictureLiveAndStopsForASuspendAndAtTheEnd) {
  sources.set("videotestsrc is-live=true pattern=snow ! video/x-raw,width=32,height=24");
  const auto changes = [&] { return framesUntil([&, before = seen().pixels] { return seen().pixels != before; }); };
  ASSERT_TRUE(shows(Side::front));
  EXPECT_TRUE(changes());
  run.suspend();
  EXPECT_FALSE(camera.started());
  run.resume();
  EXPECT_TRUE(changes());
  live->remove();
  EXPECT_FALSE(camera.started());
  run.suspend();
  run.resume();
  EXPECT_FALSE(camera.started());
}

TEST_F(CameraTest, TellsOfACameraThatIsMissingOrBreaksOff) {
  for (const char* source : {"", "nonsense", "v4l2src device=/dev/null", "filesrc location=/dev/null",
                             "videotestsrc is-live=true ! video/x-raw,width=32,height=24 ! identity error-after=3"}) {
    sources.set(source);
    failures = 0;
    live->show(Side::front);
    ASSERT_TRUE(framesUntil([&] { return failures > 0; })) << source;
    run.frame();
    EXPECT_EQ(failures, 1) << source;
    EXPECT_FALSE(camera.started());
  }
}

}  // namespace
