#pragma once
// The page number of a paged grid in cut-out paper digits, such as "2/5". `NumberPager` writes it as a text.

#include "engine/display/object.hpp"
#include "lib/controls/pager_slide_view.hpp"

namespace app {

class DigitPager : public engine::Group {
 public:
  /// Shows the slash alone until it is told a page.
  DigitPager();
  void render(int currentPageNo, int totalPageNum);
  /// Renders whenever the grid renders or arrives on a page.
  void follow(lib::PagerSlideView&);
};

}  // namespace app
