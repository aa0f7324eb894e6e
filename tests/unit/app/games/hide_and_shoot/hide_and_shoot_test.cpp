#include "app/games/game_fixture.hpp"
#include "app/games/hide_and_shoot/game_play.hpp"
#include "app/games/hide_and_shoot/shooter.hpp"
#include "app/games/hide_and_shoot/slingshot.hpp"
#include "app/games/hide_and_shoot/sounds.hpp"
#include "app/games/odd_works.hpp"
#include "lib/core/random.hpp"
#include "lib/sound/sound_set.hpp"

namespace app::hide_and_shoot {
namespace {

using testing::AllOf;
using testing::Ge;
using testing::Le;

/// Whole games, by players who know only what the screen shows and use only a finger.
struct HideAndShootTest : GameFixture {
  HideAndShootTest() { open("game1"); }
};

TEST_F(HideAndShootTest, AGoodPlayerHitsNearlyAll) {
  const double start = run.now;
  shootWell(finger);
  EXPECT_NEAR(run.now - start, 90'000, 100);
  EXPECT_THAT(score(), AllOf(Ge(410), Le(500)));
}

TEST_F(HideAndShootTest, RandomTapsHitSome) {
  while (!shown("gameEnd")) {
    tap({double(lib::randomInt(0, 1536)), double(lib::randomInt(250, 2048))});
    pass(600);
  }
  EXPECT_THAT(score(), AllOf(Ge(20), Le(300))) << "far less than a good player";
}

TEST_F(HideAndShootTest, WithoutTapsTheyThrowBackAndKeepComing) {
  int splashedSeconds = 0;
  for (; !shown("gameEnd"); pass(1000)) splashedSeconds += shown("splash") != nullptr;
  EXPECT_EQ(score(), 0);
  EXPECT_GT(splashedSeconds, 70);
}

TEST_F(HideAndShootTest, APauseFreezesCharactersAndTomatoes) {
  const auto state = [&] {
    std::vector<double> values{find("clock").x(), shown("tomato") ? find("tomato").y() : 0};
    for (const SpineMonster* character : characters())
      values.insert(values.end(), {character->y(), character->alpha(), character->spine().playedTime(0)});
    return values;
  };
  for (int i = 0; i < 16; ++i) {
    pass(500);
    tap({400, 600});
    pause();
    const auto before = state();
    pass(1000);
    EXPECT_EQ(state(), before);
    goOn();
  }
}

/// Single characters in a shelter of 400 by 500 units.
struct ShootCharacterTest : GameFixture {
  ShootCharacterTest() { run.scenes->end(); }
  ~ShootCharacterTest() override { layer->remove(); }

  /// Lets one of these rise.
  SpineMonster& raise(const std::vector<CharacterSource>& cast) {
    enemies.emplace(context, *layer->add<engine::Group>(), *layer->add<ScoreBar>(context), cast);
    enemies->createAnimal(*shelter, false);
    return *characters().at(0);
  }
  void play(double milliseconds) {
    for (; milliseconds > 0; milliseconds -= 50) {
      run.frame(50);
      enemies->update(50);
    }
  }

  lib::Context context;
  std::shared_ptr<engine::Group> layer = run.stage->add<engine::Group>();
  std::shared_ptr<engine::Rectangle> shelter = layer->add<engine::Rectangle>(768, 1000, 400, 500);
  std::optional<EnemyManager> enemies;
};

TEST_F(ShootCharacterTest, ItIsHitOnlyWhileItIsOutAndOnlyOnceAndComesBackClean) {
  const SpineMonster& character = raise({work});
  const double scale = character.xScale();
  enemies->check(character.contentBounds().centre());
  EXPECT_EQ(enemies->hitCount(), 0) << "it is still rising";
  play(400);
  enemies->check({100, 100});
  enemies->check(character.contentBounds().centre());
  enemies->check(character.contentBounds().centre());
  EXPECT_EQ(enemies->hitCount(), 1);
  EXPECT_THAT(moveOf(character), testing::StartsWith("hit"));
  play(700);
  EXPECT_TRUE(enemies->isFull(*shelter));
  play(200);
  ASSERT_FALSE(enemies->isFull(*shelter));
  enemies->createAnimal(*shelter, false);
  EXPECT_TRUE(character.visible());
  EXPECT_EQ(character.xScale(), scale);
}

TEST_F(ShootCharacterTest, EveryKindOfWorkShowsAboveTheSceneryAndLeavesAgain) {
  for (const auto& [kind, throws] :
       {std::pair(work, true), {wideWork(), true}, {cutWork(), true}, {bareHeadWork(), false}}) {
    SCOPED_TRACE(kind.folder);
    SpineMonster& character = raise({kind});
    play(400);
    const engine::Size size{character.initRect().width * character.xScale(),
                            character.initRect().height * character.yScale()};
    EXPECT_LE(size.width, 400.01);
    EXPECT_LE(size.height, 500.01);
    EXPECT_LE(character.toContent({}).y - shelter->y(), size.height / 4 + 0.01);
    play(4500);
    EXPECT_TRUE(enemies->isFull(*shelter));
    play(2000);
    EXPECT_EQ(shown("splash") != nullptr, throws);
    EXPECT_FALSE(enemies->isFull(*shelter));
    play(5000);
  }
}

TEST_F(ShootCharacterTest, LongArmsAreNotClippedWhileTheyWaveAndThrow) {
  const SpineMonster& character = raise({cutWork()});
  ASSERT_TRUE(character.canPlay());
  const engine::Group& window = *character.parent();
  for (int i = 0; i < 55; ++i) {
    play(100);
    for (const char* hand : {"handL", "handR"}) {
      const CharacterPart& arm = *character.findTarget(hand);
      const engine::Bounds box = arm.localBounds();
      for (const double y : {box.yMin, box.yMax})
        ASSERT_LT(std::abs(window.toLocal(arm.toContent({box.centre().x, y})).x), window.width() / 2) << hand << i;
    }
  }
}

TEST_F(ShootCharacterTest, OneThatIsSentBackSinksAndCannotBeHit) {
  const SpineMonster& character = raise({work});
  play(400);
  enemies->hideAllEnemies();
  enemies->hideAllEnemies();
  enemies->check(character.contentBounds().centre());
  play(400);
  EXPECT_EQ(enemies->hitCount(), 0);
  EXPECT_FALSE(enemies->isFull(*shelter));
}

TEST_F(ShootCharacterTest, CreaksDoNotPileUpButHitsOnACapDo) {
  const lib::SoundSet loaded("game_shoot");
  for (int i = 0; i < 2; ++i) {
    sounds::drag();
    sounds::capHit();
  }
  EXPECT_EQ(app.sounds->live("game_shoot_drag").size(), 1);
  EXPECT_EQ(app.sounds->live("game_shoot_cap_hit").size(), 2);
}

TEST_F(ShootCharacterTest, AThrowThatEndsWithoutItsShotSinksToo) {
  SpineMonster& character = raise({work});
  play(5100);
  ASSERT_EQ(moveOf(character), "throw1");
  character.spine().state.current(0)->onEvent = nullptr;
  play(1500);
  EXPECT_FALSE(shown("splash"));
  EXPECT_FALSE(enemies->isFull(*shelter));
}

TEST_F(ShootCharacterTest, TheChildsTomatoLandsOnTheTapAndTakesAsLongAtEveryFrameRate) {
  const auto shootGroup = layer->add<engine::Group>();
  const auto shooter = layer->add<Shooter>(context, *shootGroup);
  std::vector<engine::Point> landings;
  shooter->listen<Shooter::ShootEnd>([&](auto& landing) { landings.push_back(landing.point); });
  const struct {
    engine::Point target;
    double step, time;
  } throws[] = {{{1200, 48}, 10, 700}, {{300, 48}, 35, 700}, {{768, 1900}, 20, 200}};
  for (const auto& [target, step, time] : throws) {
    landings.clear();
    tap(target);
    tap({100, 100});
    EXPECT_EQ(shootGroup->find("tomato")->x() < 768, target.x > 768) << "it comes from the far side";
    double flown = 0;
    for (; landings.empty() && flown < 5000; flown += step) shooter->update(step);
    shooter->update(1000);
    EXPECT_NEAR(flown, time, step);
    EXPECT_THAT(landings, testing::ElementsAre(target));
  }
}

TEST_F(ShootCharacterTest, TheSixthCharacterIsAnotherReadableWorkOnceThereAreThree) {
  const CharacterSource missing{"data/missing/"};
  const CharacterSource wide = wideWork(), empty = writeWork("empty", {{"info", engine::Json::array()}});
  const std::pair<std::vector<CharacterSource>, CharacterSource> cases[] = {
      {{work, wide}, work},
      {{work, empty, wide, missing}, wide},
      {{work, empty, missing}, work},
  };
  for (const auto& [works, sixth] : cases) {
    listWorks(works);
    for (int i = 0; i < 5; ++i) EXPECT_EQ(chooseRoles(work).at(5), sixth);
  }
}

/// A slingshot on an empty stage, and where its tomatoes have landed.
struct SlingshotTest : GameFixture {
  SlingshotTest() {
    run.scenes->end();
    slingshot->listen<Shooter::ShootEnd>([this](auto& landing) { landings.push_back(landing.point); });
  }
  /// Pulls the knob by so much and lets go.
  void pull(engine::Point way, engine::TouchPhase end = engine::TouchPhase::ended) {
    const engine::Point rest = find("knob").position();
    down(rest);
    if (way.x != 0 || way.y != 0) glide(rest, rest + way);
    touch(end, rest + way);
    wait(400);
    EXPECT_EQ(find("knob").position(), rest);
  }

  lib::Context context;
  const lib::SoundSet sounds{"game_shoot"};
  const std::shared_ptr<engine::Group> shootGroup = run.stage->add<engine::Group>();
  const std::shared_ptr<Slingshot> slingshot = run.stage->add<Slingshot>(context, *shootGroup);
  std::vector<engine::Point> landings;
};

TEST_F(SlingshotTest, ItThrowsToTheOtherSideOfThePull) {
  const engine::Point rest = find("knob").position();
  pull({50, 100});
  ASSERT_EQ(landings.size(), 1);
  EXPECT_NEAR(landings[0].x, rest.x - 50, 1);
  EXPECT_NEAR(landings[0].y, rest.y - 320, 1);
  pull({});  // a tap throws to where the aim rests
  ASSERT_EQ(landings.size(), 2);
  EXPECT_NEAR(landings[1].y, rest.y - 156, 1);
  pull({50, 100}, engine::TouchPhase::cancelled);
  pull({0, 10});  // too short, and a tap throws nothing either after that
  pull({});
  EXPECT_EQ(landings.size(), 2);
}

}  // namespace
}  // namespace app::hide_and_shoot
