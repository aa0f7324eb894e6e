#include "lib/graphics/particles.hpp"

#include "app_fixture.hpp"

namespace lib {
namespace {

struct ParticlesTest : AppFixture {
  static constexpr const char* picture = "assets/images/scene/particle/water_ps1.png";

  std::vector<engine::DisplayObject*> inTheAir() const {
    std::vector<engine::DisplayObject*> objects;
    for (const auto& image : particles->children())
      if (image->alpha() > 0.01) objects.push_back(image.get());
    return objects;
  }
  void play(double milliseconds, double step = 20) {
    for (; milliseconds > 0; milliseconds -= step) particles->update(step);
  }
  Particles& make(const ParticleType& type, int most) { return *(particles = run.stage->add<Particles>(type, most)); }

  std::shared_ptr<Particles> particles;
};

TEST_F(ParticlesTest, AsManyBeginAsTheRateSaysAndTheOldestGiveWay) {
  Particles& drops = make({.pictures = {picture}, .life = 1000}, 20);
  EXPECT_TRUE(inTheAir().empty());
  drops.rate = 10;
  play(900);
  EXPECT_EQ(inTheAir().size(), 9u);
  drops.rate = 0;
  play(700);
  EXPECT_EQ(inTheAir().size(), 3u) << "each lives a second";
  drops.rate = 200;
  play(500);
  EXPECT_EQ(inTheAir().size(), 20u);
}

TEST_F(ParticlesTest, TheyComeFromANozzleAndStayBehindWhenItMoves) {
  Particles& smoke = make({.pictures = {picture}, .life = 5000, .speed = 100}, 4);
  smoke.setScale(2);
  smoke.setPosition(50, 0);
  const auto car = run.stage->add<engine::Group>(), chimney = car->add<engine::Group>();
  car->setPosition(500, 500);
  chimney->setRotation(90);
  smoke.comeFrom(*chimney);
  smoke.emit();
  car->setX(900);
  smoke.comeFrom(*chimney);
  play(1000);
  ASSERT_EQ(inTheAir().size(), 1u);
  const engine::Point place = inTheAir()[0]->toContent({});
  EXPECT_NEAR(place.x, 500 + 2 * 100, 1e-6);
  EXPECT_NEAR(place.y, 500, 1e-6);
  EXPECT_EQ(smoke.contentBounds().width(), 0);
}

TEST_F(ParticlesTest, TheyFlyGrowAndFadeTheSameWayAtEveryFrameRate) {
  for (const double step : {10.0, 50.0}) {
    Particles& drops = make({.pictures = {picture},
                             .size = {100, 100},
                             .life = 3000,
                             .speed = 600,
                             .speedChange = -3,
                             .weight = 0.2,
                             .scale = 0.5,
                             .growth = 1,
                             .largestScale = 1.2,
                             .alpha = 0.2,
                             .largestAlpha = 0.8,
                             .fadeIn = 1,
                             .fadeOut = 2,
                             .fadeOutDelay = 900},
                            1);
    drops.emit();
    play(500, step);
    const engine::DisplayObject& drop = *inTheAir().at(0);
    EXPECT_NEAR(drop.alpha(), 0.7, 1e-6);
    EXPECT_NEAR(drop.width(), 100, 1e-6);
    EXPECT_NEAR(drop.y(), -600 / 3 * (1 - std::exp(-1.5)) + 0.2 * 1000 * 0.085, 12);
    play(500, step);
    EXPECT_NEAR(drop.width(), 120, 1e-6);
    EXPECT_NEAR(drop.alpha(), 0.6, 0.05);
    play(400, step);
    EXPECT_TRUE(inTheAir().empty());
  }
}

}  // namespace
}  // namespace lib
