#include "app/screens/loading.hpp"
#include "app/screens/screens.hpp"
#include "app/works/cars.hpp"
#include "app_fixture.hpp"
#include "child.hpp"
#include "config/start.hpp"

namespace app {
namespace {

struct LevelSelectTest : AppFixture {
  LevelSelectTest() { config::startWith(SceneInfo::home().name); }
  void open(const CharacterSource& car = sampleCars().at(1)) {
    Loading::leaveFor(SceneInfo::level_select({}, car));
    waitForCurtain();
  }
};

TEST_F(LevelSelectTest, AnOpenGarageLeadsToItsRoadAndBack) {
  open();
  EXPECT_TRUE(shown("level4/lock"));
  tapOn("level4");
  pass(2000);
  EXPECT_TRUE(isAt(SceneInfo::level_select()));
  EXPECT_FALSE(shown("level3/lock"));
  tapOn("level3");
  pass(3000);
  ASSERT_TRUE(isAt(SceneInfo::car()));
  EXPECT_EQ(sceneParams<CarParams>().levelID, 3);
  EXPECT_EQ(sceneParams<CarParams>().work, sampleCars().at(1));
  tapOn("pause");
  pass(1000);
  tapOn("play_pause/home");
  pass(3000);
  EXPECT_TRUE(isAt(SceneInfo::level_select()));
}

TEST_F(LevelSelectTest, ItOpensOnThePageThatWasLeft) {
  open();
  drag({1300, 1000}, {200, 1000});
  pass(1000);
  EXPECT_TRUE(shown("level16"));
  open({});
  EXPECT_TRUE(shown("level16"));
  app.config.level_select_page = 99;
  open({});
  EXPECT_TRUE(shown("level29")) << "the last page there is";
  drag({200, 1000}, {1300, 1000});
  pass(1000);
  tapOn("level1");
  pass(2000);
  EXPECT_TRUE(isAt(SceneInfo::level_select())) << "there is no car to drive";
}

TEST_F(LevelSelectTest, InTestModeEveryGarageIsOpenAndNamed) {
  app.config.testMode = true;
  open();
  EXPECT_FALSE(shown("lock"));
  EXPECT_EQ(textOf("level15/testLabel"), "level15");
}

TEST_F(LevelSelectTest, ASmallChildLeavesNothingBehind) {
  open();
  open();
  const Census before(run);
  for (const unsigned seed : {1, 2, 3, 4}) {
    Child(run, seed).play(25);
    pass(3000);
    if (shown("gate")) {  // the child has found the way home, and the globe there
      tapOn("gate/close");
      pass(1000);
    }
    open();
    EXPECT_EQ(whatIsStuck(run), "") << "seed " << seed;
    EXPECT_EQ(Census(run), before) << "seed " << seed;
  }
}

}  // namespace
}  // namespace app
