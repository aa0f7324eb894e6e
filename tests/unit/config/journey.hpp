#pragma once
// A child's first afternoon with the app, from an empty documents directory and with fingers only. Each leg begins and
// ends at the home screen, and throws when the app does not do what it should.

#include "app/character/paper_surface.hpp"
#include "app/games/good_players.hpp"
#include "engine/display/text.hpp"
#include "gate.hpp"
#include "tablet.hpp"

namespace app {

class Journey {
 public:
  explicit Journey(const engine::RunOptions& options) : tablet_(options) {}

  void travel() {
    require(!guide().shown("btn-gallery"), "there is no gallery before the first work");
    const Work pupil = buildCourse();
    playAllGames();
    const Work own = buildFreely();
    editAgain(own);
    takePhoto(own);
    upload(own);
    const Work guest = download();
    remove(pupil);

    tablet_.restart();
    require(Works::list().size() == 2, "two works are left after the restart");
    require(!tablet_.run().files->exists(pupil.source().folder), "the deleted work's folder has gone");
    for (const Work& work : {own, guest}) watchDance(work);
  }

 private:
  using Point = engine::Point;
  Guide& guide() { return tablet_.guide(); }
  static std::string card(const Work& work) { return "work-" + work.name; }

  /// This leg ends at the result screen.
  Work buildCourse() {
    guide().copy(guide().openCourse());
    guide().save();
    require(guide().shown("stars5/full"), "a true copy earns five stars");
    return Works::list().at(0);
  }

  /// Each game is entered from the card at the end of what came before.
  void playAllGames() {
    const auto start = [this](const std::string& game) {
      guide().wait(1000);
      guide().choose("game");
      guide().choose("entry/" + game);
    };
    const auto score = [this] { return std::stoi(static_cast<engine::Text&>(guide().find("scoreBar/score")).text()); };
    start("game1");
    shootWell(guide());
    require(score() >= 300, "a good player hits most");
    start("game2");
    require(danceWell(guide())["perfect"] >= 50, "a good dancer is on the beat");
    start("game3");
    Seeker(guide()).playWell(0);
    require(score() >= 300, "a good player finds most");
    guide().wait(1000);
    guide().choose("gameEnd/back");
    require(guide().at(SceneInfo::select()), "the way back leads to the course list");
    guide().choose("back");
  }

  Work buildFreely() {
    Guide& child = guide();
    Decorator artist(child);
    child.openFreeBuild();
    child.place({PartType::face, "face/1"}, {768, 900});
    child.choose("camera");
    child.tapOn("select_photo");
    tablet_.run().device->photoPicker->choose(tablet_.photo());
    child.waitFor("editPage");
    child.choose("captureOk");
    child.addEyesAndMouth();
    artist.cut(PartType::hair, "paper102", boxLoop({768, 700}, {700, 250}));
    child.goToBody();
    child.addBody();
    artist.cut(PartType::hand, "paper2", boxLoop({768, 700}, {330, 90}));
    artist.cut(PartType::leg, "paper3000", boxLoop({768, 700}, {90, 330}));

    artist.press("color");
    child.tapOn("paper102");
    const Point belly = body().toContent({});
    child.tap(belly);
    artist.press("draw");
    artist.trace(arc(belly, 30));
    artist.press("closeButton");
    child.save();
    require(!child.shown("stars1"), "a free build gets no stars");
    child.choose("back");
    child.choose("back");
    return Works::list().at(1);
  }
  CharacterPart& body() {
    for (CharacterPart* part : guide().parts())
      if (part->type == PartType::body) return *part;
    throw std::runtime_error("The character has no body");
  }

  void editAgain(const Work& work) {
    Guide& child = guide();
    const size_t paintings = work.paintFiles().size();
    require(paintings >= 2, "the photo and the stroke are saved");
    child.choose("btn-gallery");
    child.choose(card(work));
    child.choose("entry/edit");
    child.place({PartType::nose, "nose/1"}, child.onFace({0, 120}));
    child.goToBody();
    require(child.parts().size() == 6, "head, body and the cut limbs come back");
    require(std::ranges::count(body().surfaces(), "large/102", &PaperSurface::materialName), "the paper comes back");
    child.save();
    require(Works::list().size() == 2 && work.paintFiles().size() == paintings, "the work is saved in its own place");
    child.choose("back");
    child.choose("back");
  }

  void takePhoto(const Work& work) {
    guide().choose("btn-gallery");
    guide().choose("photoSwitch");
    guide().choose(card(work) + "/camera");
    guide().wait(2000);
    require(tablet_.run().files->list(".pictures").size() == 1, "the library has the photo");
    guide().choose("back");
  }

  void upload(const Work& work) {
    const size_t before = tablet_.gallery.works().size();
    enterOnlineGallery();
    exchangeFirstCard("upload");
    require(tablet_.gallery.works().size() == before + 1, "the server has the work");
    require(Works::list().back().name == work.name && Works::list().back().uploaded, "the work counts as uploaded");
    guide().choose("back");
  }
  Work download() {
    enterOnlineGallery();
    exchangeFirstCard("best");
    guide().choose("back");
    require(Works::list().size() == 3, "the download is one of the child's works");
    return Works::list().back();
  }
  void enterOnlineGallery() {
    guide().choose("btn-share");
    guide().settle();
  }
  void exchangeFirstCard(const std::string& tab) {
    for (const std::string& path : {tab, std::string("card1"), std::string("preview/action")}) {
      guide().choose(path);
      solveGate(tablet_.run());  // a grown-up helps with the upload
      guide().settle();
      guide().wait(1500);  // a picture comes in each frame
    }
  }

  void remove(const Work& work) {
    guide().choose("btn-gallery");
    guide().choose("deleteSwitch");
    guide().choose(card(work) + "/delete");
    require(!guide().shown(card(work)), "the deleted work's card has gone");
    guide().choose("back");
  }

  void watchDance(const Work& work) {
    const auto dancers = charactersIn(*tablet_.run().stage);
    const auto dancer = std::ranges::find(dancers, work.source().folder, &SpineMonster::name);
    require(dancer != dancers.end(), work.name + " stands on the home screen");
    const engine::Bounds before = (*dancer)->contentBounds();
    guide().wait(700);
    require((*dancer)->contentBounds() != before, work.name + " dances");
  }

  Tablet tablet_;
};

}  // namespace app
