#include "app/controls/digit_pager.hpp"

#include <string>

#include "lib/app.hpp"
#include "lib/graphics/images.hpp"

namespace app {
namespace {

/// Shows a row of frames of the digits' sheet, centred on the group's origin.
void showDigits(engine::Group& row, const std::string& text) {
  row.clear();
  double end = 0;
  for (const char letter : text) {
    const auto digit = lib::app().images->createSingleImageFromSheet(letter == '/' ? "slash" : std::string(1, letter),
                                                                     "assets/images/scene/gallery/number.png");
    row.insert(digit);
    digit->setX(end + digit->width() / 2);
    end += digit->width();
  }
  for (const auto& digit : row.children()) digit->translate(-end / 2, 0);
}

}  // namespace

DigitPager::DigitPager() { showDigits(*this, "/"); }

void DigitPager::render(int currentPageNo, int totalPageNum) {
  lib::app().log.debug("current:" + std::to_string(currentPageNo));
  showDigits(*this, std::to_string(currentPageNo) + "/" + std::to_string(totalPageNum));
}

void DigitPager::follow(lib::PagerSlideView& grid) {
  grid.attachPagerRender(
      guard([this](lib::PagerSlideView& shown) { render(shown.getCurrentPageNo(), shown.getTotalPageNum()); }));
}

}  // namespace app
