#include "app/ui/helper/page_slider_view_helper.hpp"

#include "app/ui/components/number_pager_for_pager_slide_view_share.hpp"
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
  number->text->name = "pageNumber";
  number->text->setColor(options.numberColor);
  grid->setPosition(screen.cx, screen.cy);
  grid->attachPagerRender(
      [number](lib::PagerSlideView& view) { number->render(view.getCurrentPageNo(), view.getTotalPageNum(), " / "); });
  grid->addFlipListener(owner.guard([&owner] { owner.sndMgr->flip(); }));
  grid->attachCellRender([draw = options.cellRender](const lib::PagerSlideViewCell& cell) {
    auto content = std::make_shared<engine::Group>();
    draw(*content, cell);
    return content;
  });
  grid->render();
  const double lastRow = grid->y() + grid->getBoundary().yMax - grid->getBoundary().paddingY;
  number->setPosition(screen.cx, (lastRow + screen.b) / 2);
  if (options.pageNo) grid->swithToPage(*options.pageNo);
  return group;
}

}  // namespace app::SliderView
