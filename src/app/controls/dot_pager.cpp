#include "app/controls/dot_pager.hpp"

#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/kvt_button.hpp"

namespace app {

void DotPager::render(int currentPageNo, int totalPageNum) {
  if (count() != totalPageNum) clear();
  for (int page = 1; page <= totalPageNum; ++page) {
    const std::string& picture = page == currentPageNo ? dotTopImage : dotBottomImage;
    if (page <= count()) {
      static_cast<engine::Image&>(child(page - 1)).setFill(engine::run().textures->load(picture));
      continue;
    }
    const auto dot = lib::app().images->newImageRect(*this, picture);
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
