#include "config/start.hpp"

#include <gmock/gmock.h>

#include "app_fixture.hpp"
#include "engine/files/files.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/files/data.hpp"

namespace config {
namespace {

using lib::Data;
using lib::Json;

struct StartTest : AppFixture {
  StartTest() : AppFixture({.windowless = true, .width = 96, .height = 192, .topInset = 10, .seed = 1}) { start(); }
};

TEST_F(StartTest, ShowsTheLogoBetweenTheBandsAndThenTheHomeScreen) {
  run.frame();
  EXPECT_FALSE(run.scenes->current());
  EXPECT_EQ(find("logo").contentBounds(), (engine::Bounds{0, -352, 1536, 2400}));
  EXPECT_EQ(find("leftBlackMask").contentBounds().yMax, -352);
  EXPECT_EQ(find("rightBlackMask").contentBounds().yMin, 2400);
  wait(100);
  EXPECT_EQ(run.scenes->current()->name(), "app.ui.scene_home");
  wait(1050);
  EXPECT_EQ(find("logo").alpha(), 1);
  tapOn("moon");
  wait(500);
  EXPECT_FALSE(shown("logo") || shown("curtain"));
  EXPECT_FALSE(app.config.testMode || app.log.debugMode);
  EXPECT_THAT(Data::load("install_id").get<std::string>(), testing::MatchesRegex("[0-9a-f]{32}"));
  EXPECT_EQ(Data::load("level_open.data"), 3);
}

TEST_F(StartTest, DeletesWhatWasListedAndNothingElse) {
  for (const std::string folder : {"data/old", "data/kept"}) {
    ASSERT_TRUE(run.files->makeDirP(folder));
    ASSERT_TRUE(run.files->write(folder + "/data.json", "{}"));
  }
  ASSERT_TRUE(Data::save("install_id", "mine"));
  ASSERT_TRUE(Data::save("delete.data", {"", "/", "./", "data/old/..", 7, "data/gone", "data/old/"}));
  wait(200);
  EXPECT_FALSE(run.files->exists("data/old"));
  EXPECT_TRUE(run.files->exists("data/kept/data.json"));
  EXPECT_EQ(Data::load("delete.data"), Json::array());
  EXPECT_EQ(Data::load("install_id"), "mine");
}

TEST_F(StartTest, BearsRecordsOfTheWrongKind) {
  ASSERT_TRUE(run.files->makeDirP("data/kept"));
  ASSERT_TRUE(Data::save("delete.data", "data") && Data::save("saved.data", 7) && Data::save("level_open.data", "all"));
  wait(200);
  EXPECT_TRUE(run.files->exists("data/kept"));
  EXPECT_EQ(Data::load("saved.data", Json::array()), Json::array());
  EXPECT_EQ(app.config.game.openedLevelNum, 3);
  EXPECT_TRUE(shown("moon"));
}

}  // namespace
}  // namespace config
