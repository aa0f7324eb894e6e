#include "player/scenes/scenes.hpp"

#include "app_fixture.hpp"
#include "child.hpp"
#include "engine/files/files.hpp"
#include "engine/scene/scenes.hpp"

namespace scenes_test {

struct PlayerScenesTest : AppFixture {
  PlayerScenesTest() { scenes::add(*run.scenes); }
  void open(const std::string& name) {
    const app::SceneInfo info = scenes::named(name);
    run.scenes->go(info.name, info.params);
  }
};

TEST_F(PlayerScenesTest, EveryLayoutCanBeLookedAt) {
  int count = 0;
  for (const std::string& name : run.files->list("assets/psd", engine::Directory::resource)) {
    if (!run.files->exists("assets/psd/" + name + "/layout.json", engine::Directory::resource)) continue;
    open("layout:" + name);
    wait(20);
    ++count;
  }
  EXPECT_GT(count, 20);
  for (const char* wrong : {"layout", "layout:nothing"}) {
    try {
      open(wrong);
      ADD_FAILURE() << wrong;
    } catch (const std::exception& error) {
      EXPECT_NE(std::string(error.what()).find(" home "), std::string::npos) << "the others are not listed";
    }
  }
}

TEST_F(PlayerScenesTest, ASceneIsAlsoFoundByItsOlderName) {
  EXPECT_EQ(scenes::named("test_spine:home1").name, "stage");
  EXPECT_EQ(scenes::named("test_home").name, "app.ui.scene_home");
  EXPECT_EQ(scenes::named("testCamera").name, scenes::named("photo").name);
}

TEST_F(PlayerScenesTest, AChildLeavesNothingBehindWithPokedAndRearrangedFriends) {
  const auto rest = [&] {
    open("layout:home");
    wait(1500);  // so long the marks for debugging stay
    return Census(run);
  };
  for (const char* name : {"eye", "rig", "skeleton:play/lihe", "picker", "traffic_light"}) {
    open(name);
    wait(300);
    const Census before = rest();
    open(name);
    Child(run, 1).play(80);
    wait(1000);
    EXPECT_EQ(whatIsStuck(run), "") << name;
    EXPECT_EQ(rest(), before) << name;
  }
}

TEST_F(PlayerScenesTest, AChildLeavesNothingBehindInThePopups) {
  open("popups");
  wait(1000);
  tapOn("numbers");
  wait(1000);
  tapOn("popup/49");
  wait(1000);
  EXPECT_EQ(textOf("told"), "49");
  const Census before(run);
  for (unsigned seed = 1; seed <= 3; ++seed) {
    Child(run, seed).play(80);
    wait(4000);
    EXPECT_EQ(whatIsStuck(run), "");
    while (shown("popup") || shown("entry")) {
      for (const char* way : {"entry/close", "popup/close", "popup/back"}) {
        if (!shown(way)) continue;
        tapOn(way);
        wait(1000);
        break;
      }
    }
    EXPECT_EQ(Census(run), before);
  }
}

}  // namespace scenes_test
