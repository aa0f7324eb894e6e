#include "app/screens/gallery/scene_gallery.hpp"

#include <algorithm>
#include <cmath>

#include "app/controls/number_pager.hpp"
#include "app/layout/layout_loader.hpp"
#include "app/popups/entry.hpp"
#include "app/screens/gallery/photo_shoot.hpp"
#include "app/screens/loading.hpp"
#include "engine/run.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/base_button.hpp"

namespace app {
namespace gallery {

constexpr double slideTime = 200;  // ms in which the cards move up after a deletion

std::string image(const char* file) { return LayoutLoader::getImagePath("gallery") + file; }

}  // namespace gallery

void SceneGallery::onCreate() {
  Visit& visit = visit_.emplace();
  showCards({.rows = card_list::rowsThatFit(),
             .columns = card_list::columnsThatFit(),
             .recordNum = static_cast<int>(visit.works.size()),
             .paddings = {.top = 100, .bottom = 100},
             .lazyLoading = true},
            sceneVariables().galleryPageNo);
  grid().addFlipListener(guard([this] { visit_->changedAt = engine::run().now; }));
  visit.photoSwitch = addSwitch("photoSwitch", "btn-camera1.png", -2, Mode::photo);
  visit.deleteSwitch = addSwitch("deleteSwitch", "btn-del1.png", -1, Mode::deleting);
  addBackButton(gallery::image("btn-prev.png"));
  timerMgr.setTimeout(200, [] { Loading::destroy(); });
}

void SceneGallery::addPager(engine::Point place) {
  const auto number = view().add<NumberPager>();
  lib::app().images->newImageRect(*number, gallery::image("label.png"))->toBack();
  number->text->setFontSize(45);
  number->text->setColor(card_list::pageNumberColor());
  number->setPosition(place);
  number->follow(grid());
}

std::shared_ptr<lib::SwitchButton> SceneGallery::addSwitch(const char* name, const char* imageFile, int place,
                                                           Mode mode) {
  const auto face = [this](const char* file, Mode next) {
    return card_list::roundButton(*this, gallery::image(file), [this, next] { setMode(next); });
  };
  const auto button = lib::ui::newSwitchButton(
      {.buttons = {face(imageFile, mode), face("btn-cancel.png", Mode::normal)}, .swicthMode = true});
  button->name = name;
  card_list::placeAtTop(*button, place);
  view().insert(button);
  return button;
}

/// In either mode only its own switch shows, in the corner, as the way out.
void SceneGallery::setMode(Mode mode) {
  Visit& visit = *visit_;
  visit.mode = mode;
  visit.changedAt = engine::run().now;
  if (mode != Mode::photo) visit.photoSwitch->switchBack();
  if (mode != Mode::deleting) visit.deleteSwitch->switchBack();
  visit.photoSwitch->setVisible(mode != Mode::deleting);
  visit.deleteSwitch->setVisible(mode != Mode::photo);
  card_list::placeAtTop(*visit.photoSwitch, mode == Mode::photo ? -1 : -2);
  if (mode == Mode::normal) lib::ignoreDrumming(*visit.deleteSwitch);  // a second tap on the way out brings no bins
  if (!visit.closingGap) grid().refresh();
}

std::shared_ptr<lib::ImageButton> SceneGallery::newCard(int cellId) {
  constexpr double margin = 120;
  if (cellId > std::ssize(visit_->works)) return newEmptyCard(cellId);
  const Work& work = visit_->works[cellId - 1];
  const auto offerEntry = [this, work](lib::ImageButton& card) {
    rememberPage();
    Entry::open(*this, view(), card, Entry::editOrPlay(work, grid().getCurrentPageNo()));
  };
  const auto card = visit_->mode == Mode::normal ? newEmptyCard(cellId, offerEntry) : newEmptyCard(cellId);
  card->name = "work-" + work.name;
  const engine::Size size = card_list::cardSize();
  thumbnails().add(*card->face, {work.thumbnail()}, {.box = {size.width - margin, size.height - margin}});
  if (visit_->mode == Mode::photo) {
    addCornerButton(*card, "camera", "btn-camera2.png", [this, work] { takePhoto(*this, view(), work); });
  } else if (visit_->mode == Mode::deleting) {
    addCornerButton(*card, "delete", "btn-del2.png", [this, work] { deleteWork(work); });
    if (lib::app().config.testMode) card_list::addTestLabel(*card, work.thumbnail(), 50);
  }
  return card;
}

void SceneGallery::addCornerButton(lib::ImageButton& card, const char* name, const char* imageFile,
                                   lib::Callback<> onRelease) {
  constexpr double inset = 36;
  const auto onEvent = [this, onRelease](lib::ButtonEvent event) {
    if (event.phase != lib::ButtonPhase::release) return;
    // The next friend moves up under a hand that has deleted one and drums on, and pages turn under it.
    const bool isMeant = !visit_->closingGap && !isPageDragged() && event.touch.drumsSince > visit_->changedAt;
    if (!isMeant) return;
    visit_->changedAt = engine::run().now;
    onRelease();
  };
  const auto button = lib::ui::newButton(
      {.image = gallery::image(imageFile), .overScale = 0.98, .normalTouchBounds = true, .onEvent = onEvent});
  button->name = name;
  button->setPosition(card_list::cardSize().width / 2 - inset, card_list::cardSize().height / 2 - inset);
  card.insert(button);
}

/// Tells whether a finger has dragged the page so far that another hand may meet another friend than it aims at.
bool SceneGallery::isPageDragged() const {
  constexpr double farAway = 200;  // units; a resting thumb moves the page by less
  const auto drags = engine::run().touches->getTargetTouchEvents([this](auto& held) { return &held == &grid(); });
  return std::ranges::any_of(drags, [](auto& touch) { return std::abs(touch.x - touch.xStart) > farAway; });
}

void SceneGallery::deleteWork(const Work& work) {
  Visit& visit = *visit_;
  const auto listed = std::ranges::find(visit.works, work.name, &Work::name);
  if (listed == visit.works.end() || !Works::remove(work)) return;
  lib::app().sounds->play("gallery_delete");
  grid().setScrollAble(false);
  visit.closingGap = true;
  closeGap(listed - visit.works.begin() + 1);
  visit.works.erase(listed);
  timerMgr.setTimeout(gallery::slideTime, [this] { finishDeletion(); });
}

/// Takes a card away and lets those behind it move up by one place.
void SceneGallery::closeGap(int cellId) {
  const auto& cells = grid().getCells();
  for (size_t i = cellId; i < cells.size(); ++i)
    if (const auto& card = cells[i].displayObject)
      slideCard(static_cast<lib::ImageButton&>(*card), cells[i - 1], gallery::slideTime);
  // The card is only hidden, because the grid would fill an empty cell anew.
  cells[cellId - 1].displayObject->setVisible(false);
}

void SceneGallery::finishDeletion() {
  Visit& visit = *visit_;
  if (visit.works.empty()) return Loading::start([] { gotoScene(SceneInfo::home(), SceneTransition::back()); });
  visit.closingGap = false;
  visit.changedAt = engine::run().now;
  grid().adjustCellNum(visit.works.size());
  grid().setScrollAble(true);
  grid().swithToPage(grid().getCurrentPageNo());
}

}  // namespace app
