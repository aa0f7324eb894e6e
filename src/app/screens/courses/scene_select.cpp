/*
 * Fills the course list with cards and opens the editor for the one that is tapped. The visit's
 * data must exist before the grid is shown, because building a card reads the courses and the
 * free-build flag from it. Open cards and the add button leave through one method, which hands the
 * current page number on to the editor's scene.
 */
#include "app/screens/courses/scene_select.hpp"

#include "app/controls/dot_pager.hpp"
#include "app/screens/loading.hpp"
#include "app/works/works.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"

namespace app {

void SceneSelect::onCreate() {
  visit_.emplace().mayBuildFreely = Works::buildCount() > 0;
  showCards({.rows = card_list::rowsThatFit(),
             .columns = 2,
             .recordNum = static_cast<int>(visit_->courses.size()),
             .paddings = {.top = 100, .bottom = 180}},
            sceneVariables().selectPageNo);
  if (visit_->mayBuildFreely)
    addTopButton("add", card_list::image("add.png"), -1,
                 [this](auto& button) { openEditor(button, SceneData::free()); });
  addBackButton(card_list::image("btn-prev.png"));
  timerMgr.setTimeout(300, [] { Loading::destroy(); });
}

void SceneSelect::addPager(engine::Point place) {
  const auto dots = view().add<DotPager>();
  dots->name = "dots";
  dots->setPosition(place - engine::Point{DotPager::spacing / 2, 0});
  dots->follow(grid());
}

std::shared_ptr<lib::ImageButton> SceneSelect::newCard(int cellId) {
  // Cell ids start at 1, so cell 1 shows course 0. With 5 courses and 4 cells a page, cells 6 to 8
  // fill up the second page and stay blank, without a touch callback.
  if (cellId > std::ssize(visit_->courses)) return newEmptyCard(cellId);
  const Course& course = visit_->courses[cellId - 1];
  const auto choose = [this, course](lib::ImageButton& card) {
    rememberPage();
    card.toFront();  // it pops over its neighbours
    openEditor(card, course.isFree() ? SceneData::free() : SceneData::course(course.source()));
  };
  // A locked card gets no callback and so takes no touches.
  const bool isLocked = course.isFree() && !visit_->mayBuildFreely;
  const auto card = isLocked ? newEmptyCard(cellId) : newEmptyCard(cellId, choose);
  card->name = "course-" + course.key;
  if (course.isFree())
    addFreeBuildIcon(*card);
  else
    addPicture(*card, course);
  if (lib::app().config.testMode) card_list::addTestLabel(*card, course.key, 80)->setAlpha(0.5);
  return card;
}

/// Adds a close-up: the picture is larger than the card's window, which shows its upper part.
void SceneSelect::addPicture(lib::ImageButton& card, const Course& course) {
  constexpr double zoom = 1.42, headroom = 22;
  const engine::Size field = card_list::fieldSize();
  const auto window = card.face->add<engine::Container>(field.width, field.height);
  const CharacterSource source = course.source();
  const auto picture = thumbnails().add(*window, {source.folder + "thumb.png", source.directory},
                                        {.box = {zoom * field.width, zoom * field.height}, .alignTop = true});
  // Centred, the box would stick out above the window by half its surplus; this undoes that and
  // adds the headroom. For a field 100 high the box is 142 high, and y becomes 21 + 22 = 43.
  picture->setY((zoom - 1) * field.height / 2 + headroom);
}

void SceneSelect::addFreeBuildIcon(lib::ImageButton& card) {
  const lib::Images& images = *lib::app().images;
  images.newImageRect(*card.face, card_list::image("btn-add.png"));
  if (!visit_->mayBuildFreely) images.newImageRect(*card.face, card_list::image("mask.png"))->name = "lock";
}

void SceneSelect::openEditor(engine::DisplayObject& tapped, const SceneData& data) {
  popAndLeave(tapped, SceneInfo::draw(grid().getCurrentPageNo(), data));
}

}  // namespace app
