#include "lib/graphics/snow.hpp"

#include "app_fixture.hpp"

namespace lib {
namespace {

using SnowTest = AppFixture;

TEST_F(SnowTest, FallsForEverAndWaitsInAPause) {
  const auto snow = run.stage->add<Snow>(SnowSettings{.count = 1, .box = engine::Bounds{0, 0, 500, 1000}});
  const engine::DisplayObject& flake = static_cast<engine::Group&>(snow->child(0)).child(0);
  const auto step = [&] {
    const engine::Point before = flake.position();
    run.frame();
    return flake.position() - before;
  };
  while (flake.y() < 1000) step();
  step();
  EXPECT_EQ(flake.y(), -20);
  const engine::Point usual = step();
  EXPECT_GT(usual.x, 0);

  snow->pause();
  EXPECT_EQ(step(), engine::Point{});
  snow->resume();
  snow->resume();
  EXPECT_NEAR(step().y, usual.y, 1e-9);
  const engine::ScopedSubscription trigger = run.events.listen<engine::FrameEvent>([&](auto&) { snow->resume(); });
  step();
  ASSERT_NEAR(step().y, usual.y, 1e-9) << "a trigger may resume it in every frame";
  while (flake.y() < 900) step();
  EXPECT_LT(step().x, 0);
}

TEST_F(SnowTest, FallsAsFastOnAQuickerDisplay) {
  const auto snow = run.stage->add<Snow>(SnowSettings{.count = 1, .box = engine::Bounds{0, 0, 500, 100'000}});
  const engine::DisplayObject& flake = static_cast<engine::Group&>(snow->child(0)).child(0);
  const auto fallIn = [&](int frames) {
    const double before = flake.y();
    for (int i = 0; i < frames; ++i) run.frame(1000.0 / frames);
    return flake.y() - before;
  };
  EXPECT_NEAR(fallIn(60), fallIn(75), 1e-6);
}

}  // namespace
}  // namespace lib
