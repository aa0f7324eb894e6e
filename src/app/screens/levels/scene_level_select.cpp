/*
 * Shows the car levels as pages of garages, lays streets below them, and leads to the chosen level
 * or back. onCreate() adds the layers from back to front, and the grid has to come before the
 * streets and the dots, which take their places from it. A tile is built when the grid asks for a
 * cell, and decides by the player's progress whether it is open. The current page is stored when
 * the screen is hidden and restored when the grid is built again.
 */
#include "app/screens/levels/scene_level_select.hpp"

#include "app/controls/dot_pager.hpp"
#include "app/controls/slider_view.hpp"
#include "app/controls/widget_helper.hpp"
#include "app/screens/card_list.hpp"
#include "app/screens/loading.hpp"
#include "app/works/cars.hpp"
#include "lib/app.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/kvt_button.hpp"

namespace app {
namespace level_select {

std::string image(const std::string& file) { return "assets/images/scene/level_select/" + file; }

// Returns the label so that the caller can go on to change it, as newTile() does with the name of
// the test label.
std::shared_ptr<engine::Text> addText(engine::Group& face, const std::string& text, double y, double size,
                                      const char* color) {
  const auto label = face.add<engine::Text>(text, 0, y, engine::Font::app, size);
  label->setColor(lib::hexColor(color));
  return label;
}

}  // namespace level_select

void SceneLevelSelect::onCreate() {
  sndMgr->startCommonBg();
  lib::addFullScreenColorBackground(view(), lib::hexColor("#cdeff8"));
  const auto hills = LayoutLoader::createLayoutNode("level_select");
  view().insert(hills);
  addGrid();
  addStreets(*hills);
  addDots();
  addBackButton();
  // The curtain that covered the change of scene is still there, and opens only after this second.
  timerMgr.setTimeout(1000, [] { Loading::destroy(); });
}

void SceneLevelSelect::onHide() { lib::app().config.level_select_page = (*grid_)->getCurrentPageNo(); }

void SceneLevelSelect::addGrid() {
  const lib::ScreenBox& screen = lib::app().screen;
  const auto levels = carLevels();
  const engine::Size tile = lib::app().images->getImageInfo(level_select::image("base.png")).value();
  // A page holds 3 rows of 5, so level 16 is the first on the second page. The cells are as large
  // as the picture of a garage.
  const auto grid = view().add<lib::PagerSlideView>(
      lib::PagerOptions{.width = screen.rw,
                        .height = screen.rh,
                        .rows = 3,
                        .columns = 5,
                        .recordNum = int(levels.size()),
                        .paddings = {.top = 100, .bottom = 100, .cellW = tile.width, .cellH = tile.height}});
  grid_.emplace(grid);
  grid->name = "grid";
  grid->setPosition(screen.cx, screen.cy);
  grid->addFlipListener(guard([this] { sndMgr->flip(); }));
  // The list is copied into the callback, because cells may be asked for after this method has
  // returned. Cell ids count from 1 and the list from 0. The renderer must be attached before
  // render().
  grid->attachCellRender(
      [this, levels](const lib::PagerSlideViewCell& cell) { return newTile(cell.id, levels[cell.id - 1]); });
  grid->render();
  // The stored page may no longer exist. With 3 pages, a stored 7 becomes 3 and a stored 0 becomes
  // 1; the outer max also keeps the result at 1 if there are no pages.
  grid->swithToPage(std::max(1, std::min(lib::app().config.level_select_page, grid->getTotalPageNum())));
}

void SceneLevelSelect::addStreets(LayoutNode& hills) {
  constexpr double doorstep = 239;  // from the middle of a garage down to that of its street
  const lib::ScreenBox& screen = lib::app().screen;
  lib::PagerSlideView& grid = **grid_;
  for (int row = 0; row < grid.getRowNum(); ++row) {
    // The first cell of a row stands for the whole row: with 5 columns these are the cells 1, 6
    // and 11. A cell's y is relative to the grid, hence the grid's own y.
    const double y = grid.y() + grid.getCellById(1 + row * grid.getColumnNum())->y + doorstep;
    double x = screen.l;
    // Pieces are laid from the left edge until the right one is passed. On a screen 1000 wide,
    // with a street 400 wide, three are laid with their middles at 200, 600 and 1000, and the last
    // one hangs over the edge.
    for (int side = 1; x < screen.r; side = -side) {  // mirrored, it goes on without a seam
      const auto street = lib::app().images->newImageRect(hills, level_select::image("street.png"));
      hills.insertBelow(*hills.getChild("snowman"), street);
      street->setXScale(side);
      street->setPosition(x + street->width() / 2, y);
      x += street->width();
    }
  }
}

void SceneLevelSelect::addDots() {
  const auto dots = view().add<DotPager>();
  dots->name = "dots";
  dots->setPosition(SliderView::placeBelow(**grid_) - engine::Point{DotPager::spacing / 2, 0});
  dots->follow(**grid_);
}

void SceneLevelSelect::addBackButton() {
  // The scene to go back to is looked up at the tap, not when the button is built.
  const auto button = lib::ui::newButton(card_list::roundButton(
      *this, card_list::image("btn-prev.png"), [this](auto& back) { leave(back, getGameBackScene(info.pageNo)); }));
  button->name = "back";
  card_list::placeAtTop(*button, 1);
  view().insert(button);
}

std::shared_ptr<lib::ImageButton> SceneLevelSelect::newTile(int level, const std::string& levelName) {
  const lib::Config& config = lib::app().config;
  const lib::Images& images = *lib::app().images;
  // Progress is the number of the last open level: with 3, the levels 1 to 3 are open and 4 is
  // shut. Test mode opens all of them.
  const bool isOpen = config.testMode || level <= config.game.openedLevelNum;
  const auto play = [this, level](lib::ImageButton& tile) {
    tile.toFront();  // it pops over its neighbours
    leave(tile, SceneInfo::car({info.pageNo, level, info.work, true}));
  };
  const auto tile = lib::ui::newGroupButton({.defaultList = {{level_select::image("base.png")}},
                                             .defaultColor = lib::hexColor(isOpen ? "#3edee9" : "#32b7c0"),
                                             .canMoved = true,
                                             .onEvent = WidgetHelper::tapThen(*this, play)});
  tile->name = "level" + std::to_string(level);
  if (isOpen) {
    constexpr int cars = 4;
    // The pictures repeat after four levels: level 4 shows "open4.png" and level 5 shows
    // "open1.png" again.
    images.newImageRect(*tile->face, level_select::image("open" + std::to_string((level - 1) % cars + 1) + ".png"));
    level_select::addText(*tile->face, std::to_string(level), -22, 100, "#12505f");
  } else {
    images.newImageRect(*tile->face, level_select::image("shut.png"));
    const auto lock = images.newImageRect(*tile->face, level_select::image("lock.png"));
    lock->name = "lock";
    lock->setY(105);  // on the door
  }
  if (config.testMode) level_select::addText(*tile->face, levelName, 190, 50, "#ff0000")->name = "testLabel";
  // An open level also needs a chosen work to drive with. Without one the garage looks open but
  // does not react.
  if (!isOpen || info.work.folder.empty()) lib::Component::disable(lib::KVTButton::name, *tile);
  return tile;
}

void SceneLevelSelect::leave(engine::DisplayObject& tapped, const SceneInfo& scene) {
  // The scene is copied, since the reference may be to a temporary that is gone when the animation
  // ends.
  WidgetHelper::releaseAnimate(*this, tapped, [scene] { Loading::leaveFor(scene); });
}

}  // namespace app
