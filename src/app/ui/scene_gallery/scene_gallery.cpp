/*
 * Fills a paged grid with cards for the saved works and switches it between opening, deleting and
 * photographing them. onCreate builds a fresh Visit, whose works, mode and grid the other methods
 * share; newCard reads the mode, so a change of mode takes effect by refreshing the grid. A
 * deletion runs in two steps: deleteWork removes the work and starts the cards moving, and
 * finishDeletion rebuilds the grid when the slide time is over. Between the two, closingGap holds
 * back refreshes and the small buttons.
 */
#include "app/ui/scene_gallery/scene_gallery.hpp"

#include <algorithm>

#include "app/lib/widget_helper.hpp"
#include "app/model/loader/psd_loader/loader.hpp"
#include "app/ui/components/card_list.hpp"
#include "app/ui/components/number_pager_for_pager_slide_view_share.hpp"
#include "app/ui/scene_gallery/photo_shoot.hpp"
#include "app/ui/status/gallery_entry_select.hpp"
#include "app/ui/status/loading.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"

namespace app {
namespace gallery {

constexpr const char* pageVariable = "galleryPageNo";
constexpr double slideTime = 200;  // ms in which the cards move up after a deletion

std::string image(const char* file) { return LayoutLoader::getImagePath("gallery") + file; }

}  // namespace gallery

void SceneGallery::onCreate() {
  setGameBackScene();
  sndMgr->startCommonBg();
  visit_.emplace().works = Works::list();
  // The cells count through this order, so it must be settled before addGrid renders the first
  // cards.
  std::ranges::reverse(visit_->works);

  card_list::addBackground(view());
  addGrid();
  addPageNumber();
  // The remembered page is turned to before finishVisible, so that the thumbnails completed at
  // once are those of the page the child will see.
  visit_->grid->swithToPageImmediatly(card_list::rememberedPage(gallery::pageVariable, *visit_->grid));
  visit_->thumbnails.finishVisible();
  addButtons();
  timerMgr.setTimeout(200, [] { Loading::destroy(); });
}

void SceneGallery::onHide() { lib::removeAllEvent(view()); }

void SceneGallery::addGrid() {
  visit_->grid = card_list::addGrid(*this, view(),
                                    {.rows = card_list::rowsThatFit(),
                                     .columns = card_list::columnsThatFit(),
                                     .recordNum = static_cast<int>(visit_->works.size()),
                                     .paddings = {.top = 100, .bottom = 100},
                                     .lazyLoading = true});
  visit_->grid->attachCellRender([this](const lib::PagerSlideViewCell& cell) { return newCard(cell.id); });
  visit_->grid->render();
}

void SceneGallery::addPageNumber() {
  const auto number = view().add<NumberPager>();
  lib::app().images->newImageRect(*number, gallery::image("label.png"))->toBack();
  number->text->name = "pageNumber";
  number->text->setFontSize(45);
  const auto layout = LayoutLoader::createLayoutNode("gallery");
  // This layout is not shown; it is loaded only for the colour of its element "num".
  if (const auto element = layout->find("num"))
    number->text->setColor(lib::hexColor(infoOf(*element).setting.value("prop").value()));
  number->setPosition(card_list::pagerPlace(*visit_->grid));
  visit_->grid->attachPagerRender([number](lib::PagerSlideView& grid) {
    // With no works the pager still shows a total of one page.
    number->render(grid.getCurrentPageNo(), std::max(1, grid.getTotalPageNum()));
  });
}

void SceneGallery::addButtons() {
  visit_->photoSwitch = addSwitch("photoSwitch", "btn-camera1.png", Mode::photo);
  visit_->deleteSwitch = addSwitch("deleteSwitch", "btn-del1.png", Mode::deleting);
  card_list::placeAtTop(*visit_->photoSwitch, -2);
  card_list::placeAtTop(*visit_->deleteSwitch, -1);

  const auto back = lib::ui::newButton(
      card_list::roundButton(*this, gallery::image("btn-prev.png"), [this](auto& button) { leave(button); }));
  back->name = "back";
  card_list::placeAtTop(*back, 1);
  view().insert(back);
}

std::shared_ptr<lib::SwitchButton> SceneGallery::addSwitch(const char* name, const char* imageFile, Mode mode) {
  // Each face sets the mode that follows a tap on it: the first one enters the switch's own mode,
  // the cancel face returns to normal.
  const auto face = [this](const char* file, Mode next) {
    return card_list::roundButton(*this, gallery::image(file), [this, next](auto&) { setMode(next); });
  };
  const auto button = lib::ui::newSwitchButton(
      {.buttons = {face(imageFile, mode), face("btn-cancel.png", Mode::normal)}, .swicthMode = true});
  button->name = name;
  view().insert(button);
  return button;
}

/// In either mode only its own switch shows, in the corner, as the way out.
void SceneGallery::setMode(Mode mode) {
  Visit& visit = *visit_;
  visit.mode = mode;
  if (mode != Mode::photo) visit.photoSwitch->switchBack();
  if (mode != Mode::deleting) visit.deleteSwitch->switchBack();
  visit.photoSwitch->setVisible(mode != Mode::deleting);
  visit.deleteSwitch->setVisible(mode != Mode::photo);
  // In photo mode the switch takes place -1, which the hidden delete switch leaves free.
  card_list::placeAtTop(*visit.photoSwitch, mode == Mode::photo ? -1 : -2);
  // The refresh makes newCard run again under the new mode. While a gap closes, cells and works
  // are out of step, so the rebuild is left to finishDeletion.
  if (!visit.closingGap) visit.grid->refresh();
}

std::shared_ptr<lib::ImageButton> SceneGallery::newCard(int cellId) {
  constexpr double margin = 120;
  Visit& visit = *visit_;
  // Cell ids start at 1 and can run past the works; with 7 works, cell 8 becomes a card without
  // picture or action.
  if (cellId > std::ssize(visit.works)) return card_list::newCard(*this, *visit.grid, cellId, {});
  const Work& work = visit.works[cellId - 1];
  std::function<void(lib::ImageButton&)> onRelease;
  // In the other two modes onRelease stays empty, so that a tap on the card itself does not open
  // the work.
  if (visit.mode == Mode::normal) onRelease = [this, work](lib::ImageButton& card) { open(work, card); };
  const auto card = card_list::newCard(*this, *visit.grid, cellId, onRelease);
  card->name = "work-" + work.name;
  const engine::Size size = card_list::cardSize();
  visit.thumbnails.add(*card->face, {work.thumbnail()}, {.box = {size.width - margin, size.height - margin}});
  if (visit.mode != Mode::normal) addModeButton(*card, work);
  if (visit.mode == Mode::deleting && lib::app().config.testMode) card_list::addTestLabel(*card, work.thumbnail(), 50);
  return card;
}

void SceneGallery::addModeButton(lib::ImageButton& card, const Work& work) {
  constexpr double inset = 36;
  const bool deletes = visit_->mode == Mode::deleting;
  const auto onEvent = [this, work, deletes](lib::ButtonEvent event) {
    // The handler is told of other phases too. During a deletion a second tap is ignored, because
    // closeGap would count from cells that no longer match the works.
    if (event.phase != lib::ButtonPhase::release || visit_->closingGap) return;
    deletes ? deleteWork(work) : takePhoto(*this, view(), work);
  };
  const auto button = lib::ui::newButton({.image = gallery::image(deletes ? "btn-del2.png" : "btn-camera2.png"),
                                          .overScale = 0.98,
                                          .normalTouchBounds = true,
                                          .onEvent = onEvent});
  button->name = deletes ? "delete" : "camera";
  // Positions count from the card's centre: on a card 300 wide, x is 150 - 36 = 114, near the
  // right edge.
  button->setPosition(card_list::cardSize().width / 2 - inset, card_list::cardSize().height / 2 - inset);
  card.insert(button);
}

void SceneGallery::open(const Work& work, const engine::DisplayObject& card) {
  card_list::rememberPage(gallery::pageVariable, *visit_->grid);
  Entry::open(*this, view(), card, Entry::editOrPlay(work, visit_->grid->getCurrentPageNo()));
}

void SceneGallery::deleteWork(const Work& work) {
  Visit& visit = *visit_;
  const auto listed = std::ranges::find(visit.works, work.name, &Work::name);
  // The work is removed from storage before anything moves, so a failed removal leaves the list
  // and the cards as they were.
  if (listed == visit.works.end() || !Works::remove(work)) return;
  lib::app().sounds->play("gallery_delete");
  visit.grid->setScrollAble(false);
  visit.closingGap = true;
  // The iterator gives the cell id, so this must come before the erase. For the third work it is 2
  // + 1 = 3.
  closeGap(listed - visit.works.begin() + 1);
  visit.works.erase(listed);
  timerMgr.setTimeout(gallery::slideTime, [this] { finishDeletion(); });
}

/// Takes a card away and lets those behind it move up by one place.
void SceneGallery::closeGap(int cellId) {
  auto& cells = visit_->grid->getCells();
  // Cell ids start at 1 but the vector at 0, so cells[cellId] is the first card behind the gap.
  // With cellId 3, cells[3] moves to the place of cells[2]. Cells without a card are skipped.
  for (size_t i = cellId; i < cells.size(); ++i)
    if (const auto& card = cells[i].displayObject)
      transMgr.to(*card, {.time = gallery::slideTime, .x = cells[i - 1].x, .y = cells[i - 1].y});
  // Only hidden: the grid would fill an empty cell anew.
  cells[cellId - 1].displayObject->setVisible(false);
}

void SceneGallery::finishDeletion() {
  Visit& visit = *visit_;
  // After the last work is gone the scene goes home, and closingGap stays set so that nothing
  // answers meanwhile.
  if (visit.works.empty()) return Loading::start([] { gotoScene(SceneInfo::home(), SceneTransition::back()); });
  visit.closingGap = false;
  visit.grid->adjustCellNum(visit.works.size());
  visit.grid->setScrollAble(true);
  visit.grid->swithToPage(visit.grid->getCurrentPageNo());
}

void SceneGallery::leave(engine::DisplayObject& backButton) {
  // A finishDeletion still waiting would otherwise rebuild the grid, or start its own way home,
  // during this exit.
  timerMgr.cancelAll();
  card_list::rememberPage(gallery::pageVariable, *visit_->grid);
  WidgetHelper::releaseAnimate(*this, backButton, [] { Loading::leaveFor(SceneInfo::home()); });
}

}  // namespace app
