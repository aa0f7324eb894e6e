#pragma once
// The page number of a paged grid, such as "2/5".

#include <algorithm>
#include <string>

#include "engine/display/text.hpp"
#include "lib/app.hpp"
#include "lib/controls/pager_slide_view.hpp"

namespace app {

class NumberPager : public engine::Group {
 public:
  NumberPager() { text->name = "pageNumber"; }

  void render(int currentPageNo, int totalPageNum, const std::string& between = "/") {
    lib::app().log.debug("current:" + std::to_string(currentPageNo));
    text->setText(std::to_string(currentPageNo) + between + std::to_string(totalPageNum));
  }
  /// Renders whenever the grid renders or arrives on a page. An empty grid counts as one page.
  void follow(lib::PagerSlideView& grid, const std::string& between = "/") {
    grid.attachPagerRender(guard([this, between](lib::PagerSlideView& shown) {
      render(shown.getCurrentPageNo(), std::max(1, shown.getTotalPageNum()), between);
    }));
  }

  /// Screens give it their own size and colour.
  const std::shared_ptr<engine::Text> text = add<engine::Text>("", 0, 0, engine::Font::app, 65);
};

}  // namespace app
