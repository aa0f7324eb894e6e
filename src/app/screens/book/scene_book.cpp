#include "app/screens/book/scene_book.hpp"

#include <algorithm>

#include "app/layout/psd_ui_manager.hpp"
#include "app/painting/material.hpp"
#include "app/screens/loading.hpp"
#include "lib/app.hpp"

namespace app {
namespace scene_book {

constexpr double tableTop = 505;
constexpr double bookDown = 260;   // from the middle of the screen, to make room for the telly
constexpr double pageRoom = 1396;  // from the spine to the right edge of a tablet's screen

}  // namespace scene_book

void SceneBook::onCreate() {
  using namespace scene_book;
  Visit& visit = visit_.emplace();
  setGameBackScene();
  sndMgr->startCommonBg();
  const PsdUiManager ui(*this, view(), "book", true);
  const auto room = ui.getChild<engine::Group>("room");
  addTable(*ui.getChild<engine::Group>("table"));
  visit.telly = room->add<HomeShow>("assets/images/scene/home/telly.png",
                                    HomeShow::Options{.offsetXY = {-50, 24}, .offsetWH = {290, 268}});
  visit.telly->setScale(0.92);
  visit.telly->setPosition(768, 274);

  // A tablet shows the right side of the book, and a wide window both.
  const lib::ScreenBox& screen = lib::app().screen;
  const auto place = room->add<engine::Group>();
  place->setPosition(std::min(screen.cx, screen.r - pageRoom) - Book::spineX(), bookDown);
  visit.book = place->add<Book>(*this);
  visit.book->registerButtonListener([this](auto phase, const Course& course) { choose(phase, course); });
  visit.book->listen<Book::Opened>([this](Book::Opened& event) { showOnTelly(event.course); });
  showOnTelly(allCourses().at(1));
  ui.registerButtonAction("back", [] { Loading::leaveFor(SceneInfo::home()); });
  Loading::destroy(guard([this] { visit_->book->start(sceneVariables().bookPageNo); }));
}

void SceneBook::addTable(engine::Group& place) {
  const lib::ScreenBox& screen = lib::app().screen;
  const double height = screen.b - scene_book::tableTop;
  const auto table = place.add<engine::Rectangle>(screen.cx, screen.b - height / 2, screen.rw, height);
  setMaterial(*table, "assets/images/scene/draw/table.jpg", table->contentBounds());
  const auto edge = place.add<engine::Rectangle>(screen.cx, scene_book::tableTop, screen.rw, 16);
  edge->setColor({0.96, 0.82, 0.6});
}

void SceneBook::showOnTelly(const Course& course) {
  HomeShow& telly = *visit_->telly;
  if (telly.name == "telly-" + course.key) return;
  telly.name = "telly-" + course.key;
  telly.show("assets/faces/" + course.key + "/data.json", engine::Directory::resource);
}

void SceneBook::choose(lib::TouchRectEvent::Phase phase, const Course& course) {
  if (phase == lib::TouchRectEvent::press) return sndMgr->tap();
  Loading::leaveFor(SceneInfo::draw({}, SceneData::course(course.source())));
}

}  // namespace app
