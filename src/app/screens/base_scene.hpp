#pragma once
// A screen with the usual furniture: a button in the top left corner, and pages of cells with what tells the page.
//
//   void SceneBooks::onCreate() {
//     addTopLeftButton(view(), "assets/images/scene/common/back", [] { Loading::leaveFor(SceneInfo::home()); });
//     auto books = addSlideViewWithDotPager(view(), 14);
//     books->attachCellRender([this](auto& cell) { return newBook(cell.id); });
//     books->render();
//   }

#include "app/screens/my_scene.hpp"
#include "lib/controls/image_button.hpp"
#include "lib/controls/pager_slide_view.hpp"

namespace app {

class BaseScene : public MyScene {
 protected:
  /// `imageName` is the path of a picture without ".png". Beside it lies a second one for the pressed button, whose
  /// name ends in "_hover".
  std::shared_ptr<lib::ImageButton> addTopLeftButton(engine::Group& parent, const std::string& imageName,
                                                     lib::Callback<> func);
  /// Adds pages of 2 by 3 cells in the middle of the screen, and a dot for each page below them.
  std::shared_ptr<lib::PagerSlideView> addSlideViewWithDotPager(engine::Group& parent, int count);
  /// Adds pages of 4 by 4 cells, and the page's number below them.
  std::shared_ptr<lib::PagerSlideView> addSlideViewWithNumberPager(engine::Group& parent, int count);

 private:
  std::shared_ptr<lib::PagerSlideView> addSlideView(engine::Group& parent, lib::PagerOptions);
};

}  // namespace app
