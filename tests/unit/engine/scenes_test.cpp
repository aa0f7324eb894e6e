#include <gmock/gmock.h>

#include "engine/run.hpp"
#include "engine/scene/scenes.hpp"

using namespace engine;
using testing::ElementsAre;

namespace {

struct ScenesTest : testing::Test {
  struct Page : Scene {
    explicit Page(ScenesTest& t) : test(t) {}
    void create(const std::any& parameters) override {
      const Scene* before = test.run.scenes->previous();
      log("create after " + (before ? before->name() : "none"));
      if (parameters.has_value()) throw Error(std::any_cast<const char*>(parameters));
    }
    void willShow() override { log("will show"); }
    void didShow() override { log("did show"); }
    void willHide() override { log("will hide"); }
    void didHide() override { log("did hide"); }
    void destroy() override { log("destroy"); }
    void log(const std::string& what) { test.heard.push_back(name() + " " + what); }
    ScenesTest& test;
  };
  ScenesTest() {
    for (const char* name : {"home", "shop"}) scenes.add(name, [this] { return std::make_unique<Page>(*this); });
    scenes.go("home");
    heard.clear();
  }
  engine::Run run{{.windowless = true, .width = 96, .height = 128}};
  Scenes& scenes = *run.scenes;
  std::vector<std::string> heard;
};

TEST_F(ScenesTest, ChangeInOrder) {
  scenes.go("shop", {}, SceneEffect::fade, 100);
  EXPECT_THAT(heard, ElementsAre("shop create after home", "home will hide", "shop will show"));
  EXPECT_EQ(scenes.stage->count(), 3) << "two views and a cover";
  for (int i = 0; i < 8; ++i) run.frame();
  heard.erase(heard.begin(), heard.begin() + 3);
  EXPECT_THAT(heard, ElementsAre("home did hide", "shop did show", "home destroy"));
  EXPECT_EQ(scenes.stage->count(), 1);
  EXPECT_EQ(scenes.current()->view().alpha(), 1);

  heard.clear();
  scenes.go("home", {}, SceneEffect::fade, 100);  // a quick finger does not wait for the end
  scenes.go("home");
  EXPECT_THAT(heard, ElementsAre("home create after shop", "shop will hide", "home will show", "shop did hide",
                                 "home did show", "shop destroy", "home will hide", "home did hide", "home destroy",
                                 "home create after shop", "home will show", "home did show"));
  EXPECT_EQ(scenes.stage->count(), 1);
}

TEST_F(ScenesTest, ScenesSlideInOrPushEachOtherOut) {
  const double width = run.screen.visible.width;
  const struct {
    SceneEffect effect;
    double newAt, oldAt;  // in widths, halfway
  } cases[] = {{SceneEffect::fromLeft, -0.5, 0},
               {SceneEffect::fromRight, 0.5, 0},
               {SceneEffect::slideLeft, 0.5, -0.5},
               {SceneEffect::slideRight, -0.5, 0.5}};
  for (const auto& c : cases) {
    scenes.go(scenes.current()->name() == "home" ? "shop" : "home", {}, c.effect, 200);
    run.frame(100);
    EXPECT_NEAR(scenes.current()->view().x(), c.newAt * width, 0.01);
    EXPECT_NEAR(scenes.previous()->view().x(), c.oldAt * width, 0.01);
    run.frame(100);
    EXPECT_EQ(scenes.current()->view().x(), 0);
    EXPECT_EQ(scenes.stage->count(), 1);
  }
}

TEST_F(ScenesTest, AFailingSceneLeavesTheOldOne) {
  EXPECT_THROW(scenes.go("shop", "no light"), Error);
  EXPECT_THROW(scenes.go("cellar"), Error);
  EXPECT_THAT(heard, ElementsAre("shop create after home", "shop destroy"));
  EXPECT_EQ(scenes.current()->name(), "home");
  EXPECT_EQ(scenes.previous(), nullptr);
  EXPECT_EQ(scenes.stage->count(), 1);
  scenes.go("shop");
  EXPECT_EQ(scenes.current()->name(), "shop");
}

}  // namespace
