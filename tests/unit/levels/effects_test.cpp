#include "level_fixture.hpp"
#include "levels/actions/liquid.hpp"
#include "lib/graphics/particles.hpp"
#include "lib/graphics/weather.hpp"

namespace levels {
namespace {

struct LevelEffects : LevelFixture {
  LevelActionContext& ctx() { return scene->context(); }
  engine::DisplayObject& thing() { return object("thing"); }
  void act(const std::string& actionString, double milliseconds = 0) {
    ctx().runActions(actionString, thing());
    wait(milliseconds);
  }

  /// Returns the kinds of the visible fields on the stage, such as "snow rain".
  std::string weather() const {
    std::string kinds;
    for (const auto& child : run.stage->children())
      if (dynamic_cast<lib::Weather*>(child.get())) {
        const auto& field = static_cast<engine::Group&>(*child);
        const bool shown = field.visible() && field.child(0).visible();
        if (shown) (kinds += kinds.empty() ? "" : " ") += field.kind();
      }
    return kinds;
  }
  /// Returns the flakes or drops of the only weather.
  const std::vector<std::shared_ptr<engine::DisplayObject>>& falling() {
    const auto weather = std::ranges::find_if(
        run.stage->children(), [](const auto& child) { return dynamic_cast<lib::Weather*>(child.get()) != nullptr; });
    return static_cast<engine::Group&>(static_cast<engine::Group&>(**weather).child(0)).children();
  }
  /// Returns how many particles are in the air beside the thing.
  int drops() {
    int count = 0;
    for (const auto& sibling : thing().parent()->children())
      if (const auto* particles = dynamic_cast<lib::Particles*>(sibling.get()))
        for (const auto& drop : particles->children()) count += drop->alpha() > 0.01;
    return count;
  }
};

TEST_F(LevelEffects, OneWeatherGivesWayToTheNextAndHidesInAPauseAndFromADrawing) {
  const Census before(run);
  playActions("weather,name=rain", 0);
  EXPECT_EQ(weather(), "");
  act("weather,name=rain,play=true");
  EXPECT_EQ(weather(), "rain");
  act("weather,name=snow,play=true", 50);
  EXPECT_EQ(weather(), "snow");
  host.pause();
  EXPECT_EQ(weather(), "");
  host.resume();
  EXPECT_EQ(weather(), "snow");
  ctx().actionSignal.emit("drawing", true);
  EXPECT_EQ(weather(), "");
  ctx().actionSignal.emit("drawing", false);
  EXPECT_EQ(weather(), "snow");
  act("weather");
  EXPECT_EQ(weather(), "");
  EXPECT_EQ(failureOf([&] { act("weather,name=hail"); }), "weather name hail not exist!");
  scene.reset();
  wait(50);
  EXPECT_EQ(Census(run), before);
}

TEST_F(LevelEffects, SnowFallsOnWhileATriggerOrdersItInEveryFrame) {
  playActions("weather,name=snow,play=true", 0);
  const engine::ScopedSubscription trigger =
      run.events.listen<engine::FrameEvent>([this](auto&) { act("weather,name=snow,play=true"); });
  wait(50);
  const engine::Point before = falling()[0]->position();
  run.frame();
  EXPECT_NE(falling()[0]->position(), before);
}

TEST_F(LevelEffects, LightningFlashesAtMostTwiceASecond) {
  playActions("weather,name=rain,play=true", 0);
  const auto flash = *std::ranges::max_element(falling(), {}, [](const auto& part) { return part->width(); });
  double light = 0, last = -1e9;
  int flashes = 0;
  while (run.now < 300'000) {
    run.frame();
    if (flash->alpha() > light) {
      EXPECT_GE(run.now - last, 499) << "more than three can cause a seizure";
      last = run.now;
      ++flashes;
    }
    light = flash->alpha();
  }
  EXPECT_GT(flashes, 50);
}

TEST_F(LevelEffects, AFountainStopsOffTheScreenUnlessItsPlayIsOff) {
  playActions("fountain,play=true;fountain,play=true", 1000);
  const int usual = drops();
  EXPECT_NEAR(usual, 30, 2) << "both actions share one fountain";
  thing().setX(-5000);
  wait(3000);
  EXPECT_EQ(drops(), 0);
  thing().setX(500);
  wait(100);
  act("fountain,play=false");
  thing().setX(-5000);
  wait(900);
  EXPECT_NEAR(drops(), usual, 2);
}

TEST_F(LevelEffects, WaterLaysItsTilesAndFlowsWithoutEnd) {
  const struct {
    int amount, tiles;
    double scale;
  } cases[] = {{-5, 2, 1}, {-1, 2, 1}, {0, 3, 0.5}, {5, 8, -0.5}};
  for (const auto& [amount, tiles, scale] : cases) {
    playActions("", 0);
    thing().setXScale(scale);
    act("water,dir=-1,amount=" + std::to_string(amount));
    const auto& strip = static_cast<engine::Group&>(thing().parent()->child(0));
    ASSERT_EQ(strip.count(), 2);
    const auto& back = static_cast<engine::Group&>(strip.child(0));
    EXPECT_EQ(back.count(), tiles);
    const auto place = [&] { return back.toContent({}).x - thing().x(); };
    double least = 0, most = 0;
    for (int i = 0; i < 200; ++i) {
      run.frame();
      least = std::min(least, place());
      most = std::max(most, place());
    }
    EXPECT_NEAR(least, 0, 9);
    EXPECT_NEAR(most, 993 * std::abs(scale), 9);
    const double before = place();
    run.frame();
    EXPECT_NEAR(place(), before - 8, 1e-6) << "it flows equally fast at any scale";
  }
}

TEST_F(LevelEffects, PouredWaterStaysInItsBasinAndHasALimitForTheWholeLevel) {
  using namespace plist;
  actions = app::levelActions();
  play(level({sprite("thing", "{500, 500}"),
              line("basin", {"{300, 300}", "{300, 1200}", "{900, 1200}", "{900, 300}"}, fixed)}));
  act("waterpool,amount=200", 4000);
  const auto liquid = ctx().findKept<Liquid>(Kept::physicsParticles, "");
  const int first = liquid->count();
  EXPECT_NEAR(first, 256 * 400 / 576, 1);
  for (int i = 0; i < 5; ++i) act("waterpool,amount=20000", 100);
  EXPECT_EQ(liquid->count(), Liquid::mostDrops);
  EXPECT_LE(run.physics->count(), Liquid::mostDrops + 1);
}

TEST_F(LevelEffects, WaterWaitsOffTheScreenAndFlowsOnWhenItIsBack) {
  playActions("waterpool,amount=100", 100);
  const auto liquid = ctx().findKept<Liquid>(Kept::physicsParticles, "");
  const int drops = liquid->count();
  const auto ground = thing().parent();
  ground->setX(-9000);
  wait(3000);
  EXPECT_EQ(liquid->count(), drops);
  ground->setX(0);
  wait(9000);
  EXPECT_EQ(liquid->count(), 0) << "without a basin it falls until it is lost";
}

TEST_F(LevelEffects, TheLatestOrderDecidesWhetherItIsDark) {
  HostGroups groups;
  groups.darkGroup = run.stage->add<engine::Group>();
  groups.clouds = run.stage->add<engine::Group>();
  playActions("dark;cloud", 100);
  ctx().provide(groups);
  act("cloud,hide=true;dark", 100);
  act("cloud;dark,hide=true;dark", 600);
  EXPECT_TRUE(groups.clouds->visible());
  EXPECT_EQ(groups.clouds->alpha(), 1);
  ASSERT_EQ(groups.darkGroup->count(), 1);
  EXPECT_EQ(groups.darkGroup->child(0).alpha(), 1);
  act("cloud,hide=true;dark,hide=true", 600);
  EXPECT_FALSE(groups.clouds->visible() || groups.darkGroup->child(0).visible());
  scene.reset();
  EXPECT_EQ(groups.darkGroup->count(), 0);
}

}  // namespace
}  // namespace levels
