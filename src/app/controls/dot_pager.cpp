#include "app/controls/dot_pager.hpp"

#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/kvt_button.hpp"

namespace app {

void DotPager::render(int currentPageNo, int totalPageNum) {
  if (count() != totalPageNum) clear();
  for (int page = 1; page <= totalPageNum; ++page) {
    const auto dot = page <= count() ? child(page - 1).ref<engine::Group>() : add<engine::Group>();
    dot->clear();
    lib::app().images->newImageRect(*dot, page == currentPageNo ? dotTopImage : dotBottomImage);
    dot->name = "page" + std::to_string(page);
    dot->setX((page - totalPageNum / 2.0) * spacing);
    lib::Component::add<lib::KVTButton>(*dot, {.onRelease = [this, page] { onSelectPage(page); }, .overScale = 1});
  }
}

void DotPager::follow(lib::PagerSlideView& grid) {
  onSelectPage = grid.guard(
      [&grid](int page) { grid.swithToPage(page, std::max(200, 100 * std::abs(page - grid.getCurrentPageNo()))); });
  const auto show =
      guard([this](lib::PagerSlideView& shown) { render(shown.getCurrentPageNo(), shown.getTotalPageNum()); });
  grid.attachPagerRender(show);
  show(grid);
}

}  // namespace app
