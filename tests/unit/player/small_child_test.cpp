#include <set>

#include "app_fixture.hpp"
#include "child.hpp"
#include "config/start.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/controls/pager_slide_view.hpp"
#include "lib/controls/picker_view.hpp"
#include "lib/graphics/display_ext.hpp"
#include "player/scenes/scenes.hpp"

namespace small_child_test {

struct SmallChild : AppFixture, testing::WithParamInterface<unsigned> {
  /// Odd seeds play on a phone with a notch.
  SmallChild()
      : AppFixture({.windowless = true,
                    .width = 48,
                    .height = GetParam() % 2 ? 100 : 64,
                    .topInset = GetParam() % 2 * 4.0,
                    .seed = 1,
                    .drawsUnseenFrames = true}) {}

  engine::DisplayObject* find(const std::string& name) {
    engine::DisplayObject* found = nullptr;
    eachVisible(*run.stage, [&](auto& object) { found = object.name == name ? &object : found; });
    return found;
  }
  void comeToRest() { wait(3000); }
  void tapAway(const std::string& button) {
    ASSERT_TRUE(find(button)) << button;
    tap(lib::getWorldPos(*find(button)));
    comeToRest();
  }
  void expectViewsAtRest() {
    eachVisible(*run.stage, [](engine::DisplayObject& object) {
      if (auto* grid = dynamic_cast<lib::PagerSlideView*>(&object)) {
        EXPECT_EQ(grid->layout->x(), (1 - grid->getCurrentPageNo()) * grid->width());
      } else if (auto* row = dynamic_cast<lib::PickerView*>(&object)) {
        const engine::Bounds cells = row->view->contentBounds(), list = row->picker->contentBounds();
        EXPECT_LE(cells.xMin, list.xMin + 50.001) << row->name;
        EXPECT_GE(cells.xMax, std::min(list.xMax - 50, list.xMin + cells.width()) - 0.001) << row->name;
      } else if (object.name == "part") {
        EXPECT_EQ(object.parent()->parent()->name, "face") << "a part was never dropped";
      }
    });
  }
  /// Returns to a freshly built first screen, by taps alone.
  void findTheWayBack() {
    if (find("popup")) tapAway("close");
    if (run.scenes->current()->name() == "toolkit") tapAway("next");
    while (find("back")) tapAway("back");
    ASSERT_EQ(run.scenes->current()->name(), "toolkit");
  }
};

TEST_P(SmallChild, NeverGetsTheToolkitStuck) {
  scenes::add(*run.scenes);
  config::startWith("toolkit");
  comeToRest();

  const Census before(run);

  std::set<std::string> unseen{"popup", "part", "sure", "curtain", "star"};
  const auto look = [&](auto&) { eachVisible(*run.stage, [&](auto& object) { unseen.erase(object.name); }); };
  Child child(run, GetParam());
  for (int round = 0; round < 3 || !unseen.empty(); ++round) {
    ASSERT_LT(round, 20) << "the child never comes to " << *unseen.begin();
    auto watching = run.events.listen<engine::FrameEvent>(look);
    child.play(150);
    watching.cancel();
    comeToRest();
    ASSERT_EQ(whatIsStuck(run), "");
    expectViewsAtRest();
    ASSERT_NO_FATAL_FAILURE(findTheWayBack());
    ASSERT_EQ(Census(run), before);
  }
}

TEST_P(SmallChild, PaintsOnEveryCanvas) {
  scenes::add(*run.scenes);
  config::startWith("toolkit");
  comeToRest();
  const Census before(run);
  Child child(run, GetParam());
  for (const char* page : {"toolkit_painting", "toolkit_shapes"}) {
    run.scenes->go(page);
    comeToRest();
    child.play(40);
    comeToRest();
    ASSERT_EQ(whatIsStuck(run), "") << page;
    ASSERT_NO_FATAL_FAILURE(findTheWayBack());
    ASSERT_EQ(Census(run), before) << page;
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, SmallChild, testing::Range(1u, 5u));

}  // namespace small_child_test
