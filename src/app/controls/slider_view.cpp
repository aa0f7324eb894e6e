#include "app/controls/slider_view.hpp"

#include "app/controls/number_pager.hpp"
#include "lib/app.hpp"

namespace app::SliderView {

std::shared_ptr<engine::Group> create(lib::Context& owner, engine::Group& parent, const Options& options) {
  const lib::ScreenBox& screen = lib::app().screen;
  const lib::PagerPaddings usual{150 - screen.l, 150 - screen.l, 300 - screen.t, 300 - screen.t};
  auto group = parent.add<engine::Group>();
  const auto grid = group->add<lib::PagerSlideView>(lib::PagerOptions{.width = screen.rw,
                                                                      .height = screen.rh,
                                                                      .rows = options.row,
                                                                      .columns = options.column,
                                                                      .recordNum = options.items,
                                                                      .paddings = options.paddings.value_or(usual),
                                                                      .lazyLoading = true,
                                                                      .autoBlank = true});
  const auto number = group->add<NumberPager>();
  number->text->setColor(options.numberColor);
  grid->setPosition(screen.cx, screen.cy);
  number->follow(*grid, " / ");
  grid->addFlipListener(owner.guard([&owner] { owner.sndMgr->flip(); }));
  grid->attachCellRender([draw = options.cellRender](const lib::PagerSlideViewCell& cell) {
    auto content = std::make_shared<engine::Group>();
    draw(*content, cell);
    return content;
  });
  grid->render();
  number->setPosition(placeBelow(*grid));
  if (options.pageNo) grid->swithToPage(*options.pageNo);
  return group;
}

engine::Point placeBelow(const lib::PagerSlideView& grid) {
  const double lastRow = grid.y() + grid.getBoundary().yMax - grid.getBoundary().paddingY;
  return {grid.x(), (lastRow + lib::app().screen.b) / 2};
}

}  // namespace app::SliderView
