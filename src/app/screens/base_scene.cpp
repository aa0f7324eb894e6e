#include "app/screens/base_scene.hpp"

#include "app/controls/digit_pager.hpp"
#include "app/controls/dot_pager.hpp"
#include "lib/app.hpp"
#include "lib/controls/easy_button.hpp"

namespace app {

std::shared_ptr<lib::ImageButton> BaseScene::addTopLeftButton(engine::Group& parent, const std::string& imageName,
                                                              lib::Callback<> func) {
  constexpr double margin = 20;
  const lib::ScreenBox& screen = lib::app().screen;
  const auto tap = guard([this] { sndMgr->tap(); });
  const auto button = lib::widget::newHoverButton(parent, imageName + ".png", tap, [func] { func(); });
  button->setPosition(screen.l + button->width() / 2 + margin, screen.t + button->height() / 2 + margin);
  return button;
}

std::shared_ptr<lib::PagerSlideView> BaseScene::addSlideView(engine::Group& parent, lib::PagerOptions options) {
  const lib::ScreenBox& screen = lib::app().screen;
  options.width = screen.rw * 0.8;
  options.height = screen.rh * 0.7;
  auto grid = parent.add<lib::PagerSlideView>(options);
  grid->setPosition(screen.cx, screen.cy);
  grid->addFlipListener(guard([this] { sndMgr->flip(); }));
  return grid;
}

std::shared_ptr<lib::PagerSlideView> BaseScene::addSlideViewWithDotPager(engine::Group& parent, int count) {
  const lib::ScreenBox& screen = lib::app().screen;
  auto grid =
      addSlideView(parent, {.rows = 2, .columns = 3, .recordNum = count, .paddings = {.left = 50, .right = 50}});
  const auto dots = parent.add<DotPager>();
  dots->setPosition(screen.cx - DotPager::spacing / 2, screen.b - 120);
  dots->follow(*grid);
  return grid;
}

std::shared_ptr<lib::PagerSlideView> BaseScene::addSlideViewWithNumberPager(engine::Group& parent, int count) {
  const lib::ScreenBox& screen = lib::app().screen;
  auto grid =
      addSlideView(parent, {.rows = 4, .columns = 4, .recordNum = count, .paddings = {.top = 100, .bottom = 100}});
  const auto number = parent.add<DigitPager>();
  number->setPosition(screen.cx, screen.b - 120);
  number->follow(*grid);
  return grid;
}

}  // namespace app
