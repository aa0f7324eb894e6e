#include <gmock/gmock.h>

#include "app/screens/logo.hpp"
#include "app/screens/overlays.hpp"
#include "app_fixture.hpp"
#include "engine/device/alert.hpp"
#include "engine/graphics/texture.hpp"
#include "lib/touch/button.hpp"
#include "lib/touch/kvt_button.hpp"
#include "screens.hpp"

namespace app {
namespace {

struct SceneChangeTest : AppFixture {
  struct Screen : SceneWith<ListParams> {
    PerVisit<std::shared_ptr<int>> visit{*this};
    std::function<void(Screen&)> build;
    void onCreate() override { build(*this); }
  };
  void addScene(const SceneInfo& info, std::function<void(Screen&)> build) {
    run.scenes->add(info.name, [build] {
      auto screen = std::make_unique<Screen>();
      screen->build = build;
      return screen;
    });
  }
  static void opens(Screen&) { Loading::destroy(); }
  static void fails(Screen& screen) {
    screen.timerMgr.setTimeout(10, [] { ADD_FAILURE() << "The scene lives on"; });
    throw engine::Error("broken");
  }
  bool touchesArrive() {
    bool arrived = false;
    const engine::ScopedSubscription listening = run.events.listen<engine::TouchEvent>([&](auto&) { arrived = true; });
    tap({768, 1024});
    return arrived;
  }
};

TEST_F(SceneChangeTest, TheCurtainClosesOnceAndOpensForAllWhoWait) {
  const auto snow = overlays().noise = overlays().globalContainer->add<lib::Snow>();
  const auto snowing = [&] { return snow->child(0).visible(); };
  std::string told;
  Loading::destroy([&] { told += "no curtain, "; });
  Loading::start([&] { told += "closed, "; });
  Loading::start([&] { told += "closed again, "; });
  EXPECT_FALSE(touchesArrive());
  wait(450);
  EXPECT_EQ(told, "no curtain, ");
  wait(50);
  EXPECT_FALSE(snowing());
  Loading::destroy([&] { told += "open, "; });
  wait(350);
  Loading::destroy([&] { told += "open too"; });
  EXPECT_FALSE(touchesArrive());
  wait(50);
  EXPECT_EQ(told, "no curtain, closed, open, open too");
  EXPECT_TRUE(touchesArrive() && snowing());
  EXPECT_EQ(run.textures->totals().canvases, 0);
}

TEST_F(SceneChangeTest, AChangeTakesPlaceEvenWhenTheCurtainIsOpenedTooEarly) {
  int closed = 0;
  Loading::start([&] { ++closed; });
  wait(50);
  Loading::destroy();
  wait(600);
  EXPECT_EQ(closed, 1);
  EXPECT_TRUE(touchesArrive());
}

TEST_F(SceneChangeTest, NeitherSceneTakesTouchesDuringAFade) {
  std::string told;
  const auto withButton = [&](Screen& screen) {
    const auto button = screen.view().add<engine::Rectangle>(768, 1024, 400, 400);
    lib::Component::add<lib::Button>(*button, {.onRelease = [&] { told += screen.name(); }});
  };
  addScene(SceneInfo::home(), withButton);
  addScene(SceneInfo::webview(), withButton);
  gotoScene(SceneInfo::home());
  down({768, 1024});
  gotoScene(SceneInfo::webview(), SceneTransition::forward());
  up({768, 1024});
  tap({768, 1024});
  wait(300);
  EXPECT_EQ(told, "");
  tap({768, 1024});
  EXPECT_EQ(told, SceneInfo::webview().name);
}

TEST_F(SceneChangeTest, AVisitHasItsParametersAndTakesItsCallsAlong) {
  std::vector<std::optional<int>> pages;
  std::function<void()> late;
  const auto held = std::make_shared<int>();
  addScene(SceneInfo::webview(), [](Screen&) { setGameBackScene(); });
  addScene(SceneInfo::gallery(), [&](Screen& screen) {
    setGameBackScene();
    pages.push_back(screen.info.pageNo);
    screen.timerMgr.setTimeout(100, [] { FAIL(); });
    screen.transMgr.to(*screen.view().add<engine::Group>(), {.time = 100, .x = 1, .onComplete = [](auto&) { FAIL(); }});
    if (!late) late = screen.guard([] { FAIL(); });
    screen.visit.emplace(held);
  });
  gotoScene(SceneInfo::gallery(3));
  EXPECT_EQ(getGameBackScene(2).name, SceneInfo::gallery().name);
  gotoScene(SceneInfo::webview(), SceneTransition::forward());
  EXPECT_EQ(held.use_count(), 2);
  wait(400);
  EXPECT_EQ(held.use_count(), 1);
  EXPECT_EQ(getGameBackScene().name, SceneInfo::home().name);
  gotoScene(SceneInfo::gallery());
  late();
  EXPECT_THAT(pages, testing::ElementsAre(3, std::nullopt));
}

TEST_F(SceneChangeTest, ABrokenSceneLeadsHome) {
  addScene(SceneInfo::home(), opens);
  addScene(SceneInfo::select(), fails);
  for (const SceneInfo& broken : {SceneInfo::select(), SceneInfo{"no.such.scene"}}) {
    Loading::start([=] { gotoScene(broken); });
    wait(1000);
    EXPECT_TRUE(isAt(SceneInfo::home()));
    EXPECT_TRUE(touchesArrive());
    EXPECT_EQ(std::exchange(errors, {}).size(), 1);
  }
}

TEST_F(SceneChangeTest, AFailureBehindTheCurtainLeadsHome) {
  addScene(SceneInfo::home(), opens);
  Loading::start([] { throw engine::Error("broken"); });
  wait(1000);
  ASSERT_TRUE(run.scenes->current());
  EXPECT_TRUE(touchesArrive());
  EXPECT_EQ(std::exchange(errors, {}).size(), 1);
}

TEST_F(SceneChangeTest, ABrokenHomeScreenStillUncoversTheScreen) {
  addScene(SceneInfo::home(), fails);
  Logo::create();
  Loading::start([] { gotoScene(SceneInfo::home()); });
  wait(2000);
  EXPECT_TRUE(touchesArrive());
  EXPECT_EQ(std::exchange(errors, {}).size(), 1);
}

TEST_F(SceneChangeTest, AHeldButtonIsNotReleasedUnderWhatCoversTheScreen) {
  const std::function<void()> covers[] = {[] { Loading::start({}); }, Logo::create,
                                          [] { engine::alert("!!", "Oh", {"Ok"}, [](int) { FAIL(); }); }};
  for (const auto& cover : covers) {
    const auto tree = run.stage->children();
    const auto button = run.stage->add<engine::Rectangle>(768, 1024, 1000, 1000);
    lib::Component::add<lib::KVTButton>(*button, {.onRelease = [] { FAIL(); }});
    down({768, 1130});  // where the alert's button appears
    cover();
    wait(500);
    up({768, 1130});
    EXPECT_EQ(button->xScale(), 1);
    while (run.stage->count() > std::ssize(tree)) run.stage->children().back()->remove();
  }
}

}  // namespace
}  // namespace app
