#pragma once
// The real menus in a small window. The editor, the games and the home screen are stand-ins that show nothing.

#include "app/works/course.hpp"
#include "app/works/works.hpp"
#include "app_fixture.hpp"
#include "child.hpp"
#include "config/start.hpp"
#include "engine/files/files.hpp"
#include "lib/controls/pager_slide_view.hpp"
#include "lib/files/data.hpp"
#include "screens.hpp"

namespace app {

class MenuFixture : public AppFixture {
 protected:
  explicit MenuFixture(int width = 48, int height = 64)
      : AppFixture({.windowless = true, .width = width, .height = height, .seed = 1}) {
    longFrame = 50;
    standIn({"blank"});
    config::startWith("blank");
    standIn(SceneInfo::home());
    standIn<DrawParams>(SceneInfo::draw());
    standIn<GameParams>(SceneInfo::game());
  }

  void enter(const SceneInfo& scene) {
    gotoScene(scene);
    pass(100);
  }
  /// Taps, and waits for whatever pop, popup or change of scene follows.
  void choose(const std::string& path) {
    tapOn(path);
    pass(1800);
  }
  void turnPage() {
    drag({1200, 700}, {300, 700}, 4);
    pass(500);
  }

  lib::PagerSlideView& grid() { return dynamic_cast<lib::PagerSlideView&>(find("grid")); }
  /// Finds an object as `shown` does, but also on other pages.
  engine::DisplayObject* built(const std::string& path) { return player::findAnywhere(*run.stage, path); }

  /// Lists a copy of a course's sample as the newest work.
  Work addWork(const std::string& name) {
    const Work work{name};
    const CharacterSource sample = Course{"5"}.source();
    run.files->makeDirP(work.source().folder);
    for (const std::string file : {"data.json", "thumb.png"})
      EXPECT_TRUE(run.files->copy(sample.folder + file, sample.directory, work.source().folder + file,
                                  engine::Directory::documents));
    auto list = lib::Data::loadJson("saved.data").value_or(lib::Json::array());
    list.push_back({{"name", name}});
    EXPECT_TRUE(lib::Data::save("saved.data", list));
    return work;
  }
  /// Adds the works "1", the oldest, to "<count>".
  void addWorks(int count) {
    for (int i = 1; i <= count; ++i) addWork(std::to_string(i));
  }

  /// Lets a small child play on a screen, which is entered again whenever the child has left it. Nothing may get stuck,
  /// and nothing may stay behind.
  void letChildLoose(const SceneInfo& scene, const std::function<void()>& afterRound = {}) {
    const auto censusAway = [&] {
      gotoScene({"blank"});
      pass(1000);
      return Census(run);
    };
    const Census before = censusAway();
    for (unsigned seed = 1; seed <= 10; ++seed) {
      if (!isAt(scene)) {
        gotoScene(scene);
        if (seed % 2) pass(2000);  // else the child meets it while it opens
      }
      Child(run, seed).play(15);
      for (int i = 0; i < 16; ++i) run.frame(250);
      ASSERT_EQ(whatIsStuck(run), "") << seed;
      ASSERT_FALSE(shown("photo")) << seed;
      if (shown("grid")) {
        ASSERT_TRUE(grid().isScrollAble()) << seed;
        ASSERT_EQ(grid().layout->x(), (1 - grid().getCurrentPageNo()) * grid().width()) << seed;
      }
      if (afterRound) afterRound();
    }
    EXPECT_EQ(censusAway(), before);
  }
};

}  // namespace app
