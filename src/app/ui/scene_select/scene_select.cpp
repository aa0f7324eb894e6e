/*
 * Shows the courses as cards on a paged grid and leads from a card to the editor or from the back
 * button home. onCreate fills a new Visit and builds the grid, the dots and the buttons from it;
 * the grid calls newCard for its cells and reports its page to the dots, which in turn can send it
 * to another page. All ways out end in leave, which plays the tapped object's release animation
 * and hands over to the loading screen. The flag mayBuildFreely decides both whether the free
 * build card answers and whether the add button exists.
 */
#include "app/ui/scene_select/scene_select.hpp"

#include "app/lib/widget_helper.hpp"
#include "app/model/works.hpp"
#include "app/ui/components/card_list.hpp"
#include "app/ui/components/dot_pager_for_pager_slide_view.hpp"
#include "app/ui/overlays.hpp"
#include "app/ui/status/loading.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"

namespace app {
namespace course_list {

constexpr const char* pageVariable = "selectPageNo";

std::string image(const char* file) { return std::string(card_list::imageFolder) + file; }

}  // namespace course_list

void SceneSelect::onCreate() {
  // The overlay outlives this scene, so onDestroy has to show it again. It may be absent, hence
  // the test in both places.
  if (const auto& snow = overlays().noise) snow->setVisible(false);
  setGameBackScene();
  sndMgr->startCommonBg();
  // Read once for the visit, and before addGrid, because newCard needs it to lock or open the free
  // build card.
  visit_.emplace().mayBuildFreely = Works::buildCount() > 0;

  card_list::addBackground(view());
  addGrid();
  addDots();
  // The page is set before finishVisible, so that the pictures finished at once belong to the
  // remembered page.
  visit_->grid->swithToPageImmediatly(card_list::rememberedPage(course_list::pageVariable, *visit_->grid));
  visit_->thumbnails.finishVisible();
  addButtons();
  timerMgr.setTimeout(300, [] { Loading::destroy(); });
}

void SceneSelect::onHide() { lib::removeAllEvent(view()); }

void SceneSelect::onDestroy() {
  if (const auto& snow = overlays().noise) snow->setVisible(true);
}

void SceneSelect::addGrid() {
  visit_->grid = card_list::addGrid(*this, view(),
                                    {.rows = card_list::rowsThatFit(),
                                     .columns = 2,
                                     .recordNum = static_cast<int>(visit_->courses.size()),
                                     .paddings = {.top = 100, .bottom = 180}});
  visit_->grid->attachCellRender([this](const lib::PagerSlideViewCell& cell) { return newCard(cell.id); });
  visit_->grid->render();
}

void SceneSelect::addDots() {
  lib::PagerSlideView& grid = *visit_->grid;
  const auto dots = view().add<DotPager>();
  dots->name = "dots";
  dots->setPosition(card_list::pagerPlace(grid) - engine::Point{DotPager::spacing / 2, 0});
  // The grid is captured by reference, because its pager callback below already owns the dots; a
  // shared pointer back would keep both alive for good.
  dots->onSelectPage = [&grid](int page) {
    // The time grows with the distance but is at least 200 ms: from page 1 to page 2 it takes 200,
    // from page 1 to page 5 it takes 400.
    grid.swithToPage(page, std::max(200, 100 * std::abs(page - grid.getCurrentPageNo())));
  };
  grid.attachPagerRender(
      [dots](lib::PagerSlideView& shown) { dots->render(shown.getCurrentPageNo(), shown.getTotalPageNum()); });
}

void SceneSelect::addButtons() {
  const auto addButton = [this](const char* name, const char* file, int place, auto onRelease) {
    const auto button = lib::ui::newButton(card_list::roundButton(*this, course_list::image(file), onRelease));
    button->name = name;
    card_list::placeAtTop(*button, place);
    view().insert(button);
  };
  if (visit_->mayBuildFreely)
    addButton("add", "add.png", -1, [this](auto& button) { openEditor(button, SceneData::free()); });
  addButton("back", "btn-prev.png", 1, [this](auto& button) {
    card_list::rememberPage(course_list::pageVariable, *visit_->grid);
    leave(button, SceneInfo::home());
  });
}

std::shared_ptr<lib::ImageButton> SceneSelect::newCard(int cellId) {
  // The grid may ask for cells beyond the last course; they get a bare card that does nothing.
  if (cellId > std::ssize(visit_->courses)) return card_list::newCard(*this, *visit_->grid, cellId, {});
  const Course& course = visit_->courses[cellId - 1];
  std::function<void(lib::ImageButton&)> onRelease;
  // A locked free build keeps an empty handler, so the card is shown but leads nowhere. The course
  // is copied into the handler, which therefore does not depend on the list.
  if (!course.isFree() || visit_->mayBuildFreely)
    onRelease = [this, course](lib::ImageButton& card) {
      card_list::rememberPage(course_list::pageVariable, *visit_->grid);
      card.toFront();  // it pops over its neighbours
      openEditor(card, course.isFree() ? SceneData::free() : SceneData::course(course.source()));
    };
  const auto card = card_list::newCard(*this, *visit_->grid, cellId, onRelease);
  card->name = "course-" + course.key;
  course.isFree() ? addFreeBuildIcon(*card) : addPicture(*card, course);
  if (lib::app().config.testMode) card_list::addTestLabel(*card, course.key, 80)->setAlpha(0.5);
  return card;
}

/// A close-up: the picture is larger than the card's window, which shows its upper part.
void SceneSelect::addPicture(lib::ImageButton& card, const Course& course) {
  constexpr double zoom = 1.42, headroom = 22;
  const engine::Size field = card_list::fieldSize();
  const auto window = card.face->add<engine::Container>(field.width, field.height);
  const CharacterSource source = course.source();
  const auto picture = visit_->thumbnails.add(*window, {source.folder + "thumb.png", source.directory},
                                              {.box = {zoom * field.width, zoom * field.height}, .alignTop = true});
  // Moves the enlarged picture down so that its top is in the window. For a field 200 high the box
  // is 284 high and y is 42 + 22 = 64, which puts the box's top at -142 + 64 = -78, 22 below the
  // window's top at -100.
  picture->setY((zoom - 1) * field.height / 2 + headroom);
}

void SceneSelect::addFreeBuildIcon(lib::ImageButton& card) {
  const lib::Images& images = *lib::app().images;
  images.newImageRect(*card.face, course_list::image("btn-add.png"));
  // The mask is added after the icon and so lies over it.
  if (!visit_->mayBuildFreely) images.newImageRect(*card.face, course_list::image("mask.png"))->name = "lock";
}

void SceneSelect::openEditor(engine::DisplayObject& tapped, const SceneData& data) {
  leave(tapped, SceneInfo::draw(visit_->grid->getCurrentPageNo(), data));
}

void SceneSelect::leave(engine::DisplayObject& tapped, const SceneInfo& scene) {
  // The scene is copied into the callback, because callers pass temporaries that may be gone when
  // it runs.
  WidgetHelper::releaseAnimate(*this, tapped, [scene] { Loading::leaveFor(scene); });
}

}  // namespace app
