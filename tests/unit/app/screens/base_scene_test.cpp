#include "app/screens/base_scene.hpp"

#include "app_fixture.hpp"

namespace base_scene_test {

using BaseSceneTest = AppFixture;

TEST_F(BaseSceneTest, ItsPagesTellWhereTheyStand) {
  struct Shelf : app::BaseScene {
    void onCreate() override {
      for (const auto& books : {addSlideViewWithDotPager(view(), 14), addSlideViewWithNumberPager(view(), 40)}) {
        books->attachCellRender([](auto&) { return nullptr; });
        books->render();
        grids.push_back(books);
      }
    }
    std::vector<std::shared_ptr<lib::PagerSlideView>> grids;
  };
  run.scenes->add("shelf", [] { return std::make_unique<Shelf>(); });
  app::gotoScene({"shelf"});
  const auto& grids = dynamic_cast<Shelf&>(*run.scenes->current()).grids;
  EXPECT_TRUE(shown("page3") && !shown("page4"));
  tapOn("page3");
  EXPECT_EQ(grids[0]->getCurrentPageNo(), 3);
  EXPECT_EQ(grids[1]->getTotalPageNum(), 3);
}

}  // namespace base_scene_test
