#include "app/games/dancing/dance_fixture.hpp"
#include "app/popups/dancer_gallery_manager.hpp"

namespace app {
namespace {

struct CharacterPickerTest : DanceFixture {
  void make(const std::vector<CharacterSource>& works) {
    listWorks(works);
    picker = run.stage->add<DancerGalleryManager>(context);
    picker->addOnSelectListener([this](const Work& work) { told += work.source().folder + " "; });
    picker->addOnCancelListener([this] { told += "cancel "; });
  }
  void makeWithFive() { make({{"data/a/"}, {"data/b/"}, {"data/c/"}, {"data/d/"}, work}); }
  std::string label() { return textOf("galleryMgr/pageNumber"); }
  /// Drags from a point to the left by a share of the page's width.
  void swipe(engine::Point from, double share) {
    drag(from, from - engine::Point{1480 * share, 0}, 30);
    wait(250);
  }

  lib::Context context;
  std::shared_ptr<DancerGalleryManager> picker;
  std::string told;
};

TEST_F(CharacterPickerTest, PagesHoldTheNewestFirstAndTurnFromAnywhere) {
  makeWithFive();
  const engine::Point firstCell = find("work-sample5").contentBounds().centre();
  const engine::Point lastCell = find("work-b").contentBounds().centre();
  EXPECT_TRUE(firstCell.x < lastCell.x && firstCell.y < lastCell.y);
  EXPECT_TRUE(shown("work-sample5/thumbnail"));
  EXPECT_EQ(label(), "1/2");

  swipe({1200, 2020}, 0.1);
  EXPECT_EQ(label(), "1/2");
  EXPECT_FALSE(app.sounds->isPlaying("paging"));
  swipe({1200, 2020}, 0.2);
  EXPECT_EQ(label(), "2/2");
  swipe(lastCell, 0.5);
  EXPECT_EQ(label(), "2/2");
  swipe(firstCell, -0.5);
  EXPECT_EQ(label(), "1/2");
  swipe(lastCell, 0.5);
  tap(lastCell);  // a blank one
  EXPECT_EQ(told, "");
  tap(firstCell);  // a work without a picture
  EXPECT_EQ(told, "data/a/ ");
}

TEST_F(CharacterPickerTest, ItTellsOneChoiceAndTakesNoTouchWhileItMoves) {
  makeWithFive();
  const engine::Point first = find("work-sample5").contentBounds().centre();
  const engine::Point second = find("work-d").contentBounds().centre();
  down(first, 1);
  down(second, 2);
  up(first, 1);
  up(second, 2);
  tapOn("work-c");
  wait(300);
  EXPECT_FALSE(shown("galleryMgr"));

  picker->show();
  wait(150);
  tapOn("work-c");
  wait(150);
  tapOn("galleryMgr/close");
  tapOn("galleryMgr/close");
  wait(300);
  EXPECT_FALSE(shown("galleryMgr"));
  EXPECT_EQ(told, "data/sample5/ cancel ");
}

TEST_F(CharacterPickerTest, WithoutWorksItIsOneEmptyPage) {
  make({});
  swipe({1200, 1000}, 0.5);
  EXPECT_EQ(label(), "1/1");
}

}  // namespace
}  // namespace app
