// A small child plays with the whole app. Chance alone would keep it on a few screens, so a guide takes it to each
// place in turn, lets it loose there, and brings it home again from wherever it has got to, all with one finger.
//
// In the ordinary run, the tablet and the phone share the places between them. For a long run, in which each goes round
// all of them, name its minutes by the app's clock and a seed:
//
//   CHILD_MINUTES=60 CHILD_SEED=7 build/sanitize/tests/unit_tests --gtest_filter='*WholeApp*'

#include <gtest/gtest.h>

#include <iostream>
#include <map>
#include <set>

#include "app/screens/my_scene.hpp"
#include "child.hpp"
#include "engine/audio/audio.hpp"
#include "tablet.hpp"

namespace app {
namespace {

using engine::Point;

int numberFromEnvironment(const char* name, int otherwise) {
  const char* value = std::getenv(name);
  return value ? std::stoi(value) : otherwise;
}

/// Popups and pages, the topmost first, and the buttons that lead out of them.
const std::pair<std::string, std::vector<std::string>> waysOut[] = {
    {"tip/message", {"tip/close"}},
    {"gate", {"gate/close"}},
    {"help", {"help/close"}},
    {"selectMenu", {"selectMenu/close"}},
    {"cameraPage", {"capClose"}},
    {"editPage", {"capClose"}},
    {"cutPage", {"cutPage/completeButton", "cutPage/cancelButton", "cutPage/closeButton"}},
    {"colorPage", {"colorPage/closeButton"}},
    {"entry", {"entry/close"}},
    {"preview", {"preview/close"}},
    {"gameEnd", {"gameEnd/back"}},
    {"play_pause", {"play_pause/back", "play_pause/home"}},
    {"galleryMgr", {"galleryMgr/close"}},
    {"exportTool", {"exportTool/back"}},
};

class WholeAppTest : public testing::TestWithParam<engine::RunOptions> {
 protected:
  /// A screen, a step or a page: an object that only it shows, and the way there from the home screen.
  struct Place {
    std::string mark;
    std::function<void()> goThere;
  };

  static engine::RunOptions seeded(engine::RunOptions options) {
    options.seed = numberFromEnvironment("CHILD_SEED", options.seed);
    return options;
  }

  // The ways. One that builds on another calls it first.
  void toHead() {
    guide.openFreeBuild();
    guide.place({PartType::face, "face/1"}, {768, 900});
  }
  void toFace() {
    toHead();
    guide.addEyesAndMouth();
  }
  void toBody() {
    toFace();
    guide.goToBody();
    guide.addBody();
  }
  void toPiece() {
    toFace();
    artist.openCutPage(PartType::eye);
    artist.trace(arc({768, 900}, 200));
    guide.wait(1000);
  }
  void toPhotoMenu() {
    toHead();
    guide.choose("camera");
  }
  void toGallery() {
    if (Works::list().empty()) buildAWork();
    guide.choose("btn-gallery");
  }
  void toEntry() {
    toGallery();
    for (const Work& work : Works::list())
      if (guide.shown("work-" + work.name)) return guide.choose("work-" + work.name);
  }
  void toGame(const std::string& name) {
    toEntry();
    guide.choose("entry/" + name);
  }
  void toOnlineGallery() {
    guide.choose("btn-share");
    guide.settle();
    guide.wait(1500);
  }
  void toPreview(const std::string& tab) {
    if (std::ranges::all_of(Works::list(), &Work::uploaded)) buildAWork();
    toOnlineGallery();
    guide.choose(tab);
    guide.wait(1500);
    // A work that the child has downloaded before opens the entry popup instead.
    for (int card = 1; card <= 6; ++card) {
      guide.choose("card" + std::to_string(card));
      if (!guide.shown("entry")) return;
      guide.choose("entry/close");
    }
  }

  /// Returns the way that goes on from another one by these buttons.
  std::function<void()> then(std::function<void()> way, std::vector<std::string> buttons) {
    return [=, this] {
      way();
      for (const std::string& button : buttons) guide.choose(button);
    };
  }
  std::vector<Place> allPlaces() {
    const auto home = [] {};
    const auto face = [this] { toFace(); };
    const auto body = [this] { toBody(); };
    const auto gallery = [this] { toGallery(); };
    const auto photoMenu = [this] { toPhotoMenu(); };
    const auto game = [this](const char* name) { return [=, this] { toGame(name); }; };
    return {
        {"moon", home},
        {"gate", [this] { guide.chooseHidden("btn-website"); }},
        {"dots", then(home, {"moon"})},
        {"referencePicture", [this] { guide.copy(guide.openCourse(), 60); }},
        {"cardGroup/face", [this] { guide.openFreeBuild(); }},
        {"cardGroup/eye", face},
        {"cardGroup/horn", then(face, {"nextstep"})},
        {"cardGroup/body_combine", body},
        {"colorPage/materialPicker", then(body, {"color"})},
        {"colorPage/colorPicker", then(face, {"color", "draw"})},
        {"cutPage/sheet", then(body, {"itemsGroup/custom_cut"})},
        {"cutPage/completeButton", [this] { toPiece(); }},
        {"help", then([this] { toPiece(); }, {"helpButton"})},
        {"selectMenu", photoMenu},
        {"cameraPage", then(photoMenu, {"take_photo"})},
        {"editPage", [this] { pickPhoto(); }},
        {"result", [this] { finishCourse(); }},
        {"photoSwitch", gallery},
        {"grid/camera", then(gallery, {"photoSwitch"})},
        {"entry", [this] { toEntry(); }},
        {"roleGroup", then([this] { toEntry(); }, {"entry/edit"})},
        {"shootGroup", game("game1")},
        {"tipsGroup", [this] { watchGameUntil("game2", "tipsGroup/ready"); }},
        {"galleryMgr", then(game("game2"), {"add"})},
        {"frame1", game("game3")},
        {"play_pause", then([this] { toGame(anyGame()); }, {"pause"})},
        {"gameEnd", [this] { watchGameUntil(anyGame(), "gameEnd"); }},
        {"scrollViewParent", [this] { toOnlineGallery(); }},
        {"preview", [this] { toPreview("newest"); }},
        {"preview/action", [this] { toPreview("upload"); }},
        {"exportTool", [this] { toExportTool(); }},
        {"tip/message", [this] { askBadServer(); }},
        {"grid/delete", then(gallery, {"deleteSwitch"})},
    };
  }
  void pickPhoto() {
    toPhotoMenu();
    guide.tapOn("select_photo");
    run.device->photoPicker->choose(tablet.photo());
    guide.wait(100);
  }
  void finishCourse() {
    guide.copy(guide.openCourse(), 60);
    guide.confirm();
    guide.settle();
  }
  void watchGameUntil(const std::string& game, const std::string& mark) {
    toGame(game);
    for (int waits = 0; waits < 2400 && !guide.shown(mark); ++waits) guide.wait(100);
  }
  /// The home screen offers it from the first visit in test mode on.
  void toExportTool() {
    if (Works::list().empty()) buildAWork();
    const lib::ScreenBox& screen = lib::app().screen;
    for (int taps = 0; taps < lib::app().config.testModeTouches; ++taps) guide.tap({screen.r - 20, screen.b - 20});
    for (const char* button : {"moon", "back", "export_character"}) guide.choose(button);
  }
  void askBadServer() {
    tablet.server.answer(GalleryServer::api + "test", "");
    guide.choose("btn-share");
  }
  std::string anyGame() { return "game" + std::to_string(1 + pick(3)); }
  void buildAWork() {
    finishCourse();
    goHome();
  }

  // The way home.
  void goHome() {
    for (int taps = 0; taps < 40; ++taps) {
      guide.settle();
      answerPicker();
      if (closeTopmost()) continue;
      if (guide.at(SceneInfo::home())) return;
      if (guide.at(SceneInfo::draw()))
        leaveEditor();
      else if (const char* button = guide.at(SceneInfo::game()) ? "pause" : "back"; guide.shown(button))
        guide.tapOn(button);
    }
    require(false, "there is a way home from " + whereabouts());
  }
  /// Returns false when there is no popup or page.
  bool closeTopmost() {
    for (const auto& [popup, buttons] : waysOut) {
      if (!guide.shown(popup)) continue;
      const auto button = std::ranges::find_if(buttons, [&](auto& path) { return guide.canReach(path); });
      if (button != buttons.end()) guide.tapOn(*button);
      return true;
    }
    return false;
  }
  /// Saves what the child has made wherever the editor allows it, so that odd works get into games and galleries.
  void leaveEditor() {
    guide.wait(500);
    if (guide.shown("go")) return guide.confirm();
    if (guide.shown("nextstep") && !guide.shown("cardGroup/face") && !triedToSave) return guide.nextStep();
    triedToSave = true;
    guide.shown("backstep") ? guide.backStep() : guide.chooseHidden("back");
  }

  // The world around the app.
  int pick(int count) { return static_cast<int>(random() % count); }
  void answerPicker() {
    if (run.device->photoPicker->isOpen()) run.device->photoPicker->choose(pick(3) ? tablet.photo() : "/dev/null");
  }
  static std::vector<std::string> serverPaths() {
    std::vector<std::string> paths;
    for (const char* name : {"test", "newest", "best", "upload"}) paths.push_back(GalleryServer::api + name);
    for (int id = 1; id <= 20; ++id)
      paths.insert(paths.end(),
                   {GalleryServer::api + "json_file?id=" + std::to_string(id),
                    "/files/" + std::to_string(id) + "/thumb.png", "/files/" + std::to_string(id) + "/custom.zip"});
    return paths;
  }
  /// A third of the answers go wrong, and now and then all of them wait.
  void spoilServer() {
    const std::string json = "Content-Type: application/json\r\n";
    const std::string bad[] = {"", StandInServer::reply(500, "", "broken"), StandInServer::reply(200, json),
                               StandInServer::reply(200, json, R"({"items": [7], "info": 1)"),
                               "HTTP/1.1 200 X\r\n" + json + "Content-Length: 999\r\n\r\ncut off"};
    for (const std::string& path : serverPaths())
      if (pick(3) == 0) tablet.server.answer(path, bad[pick(std::size(bad))]);
    tablet.server.setSilent(pick(3) == 0);
  }
  void mendServer() {
    for (const std::string& path : serverPaths()) tablet.server.forget(path);
    tablet.server.setSilent(false);
  }

  // What is checked.
  std::string whereabouts() {
    std::string text = run.scenes->current()->name();
    for (const Place& place : places)
      if (guide.shown(place.mark)) text += " " + place.mark;
    return text;
  }
  /// Returns a text that changes with a work's document and with the sizes of its pictures.
  std::string contentOf(const Work& work) {
    require(!work.document().info.empty(), work.name + " has parts");
    std::vector<std::string> pictures = work.paintFiles();
    pictures.push_back(work.thumbnail());
    std::string content = work.document().toJson().dump();
    for (const std::string& file : pictures)
      content += file + std::to_string(std::filesystem::file_size(engine::run().files->path(file)));
    return content;
  }
  /// A work may only have gone by its delete button, and only have changed in the editor.
  void checkWorks() {
    std::map<std::string, std::string> now;
    for (const Work& work : Works::list()) now[work.name] = contentOf(work);
    for (const auto& [name, content] : works) {
      require(now.contains(name) || offeredForDeletion.contains(name), name + " is still there");
      require(!now.contains(name) || now[name] == content || edited.contains(name), name + " is unchanged");
    }
    works = now;
    offeredForDeletion.clear();
    edited.clear();
  }
  /// Other screens stop the snow and change the music, and none of that may reach home.
  void checkHome() {
    guide.wait(5000);
    require(guide.shown("snow") && static_cast<engine::Group&>(guide.find("snow")).child(0).visible(), "it snows");
    const double music = run.audio->isActive(1) ? run.audio->volume(1) : 0;
    require(std::abs(music - lib::app().config.music_state) < 0.01, "the music is as its button shows");
    for (int channel = 2; channel <= engine::Audio::channelCount; ++channel)
      require(!run.audio->isActive(channel), "no other sound goes on");
    require(run.files->list("", engine::Directory::temporary).empty(), "no fetched file is left");
  }
  /// Notes in each frame which works the child may have changed or deleted.
  void watchWorks() {
    if (const auto* editor = dynamic_cast<SceneWith<DrawParams>*>(run.scenes->current())) {
      if (editor->info.sceneData.mode == SceneData::Mode::reedit)
        edited.insert(Work::at(editor->info.sceneData.source).name);
    } else if (guide.at(SceneInfo::gallery()) && run.touches->count() > 0) {
      eachVisible(*run.stage, [this](engine::DisplayObject& object) {
        if (object.name == "delete") offeredForDeletion.insert(object.parent()->name.substr(std::strlen("work-")));
      });
    }
  }
  /// Counts at a fresh visit of the home screen. The works are hidden meanwhile, so that the dancers are always the
  /// same.
  Census censusAtHome() {
    const auto list = run.files->read("saved.data");
    EXPECT_TRUE(run.files->write("saved.data", "[]"));
    const auto chance = std::exchange(run.random, std::mt19937_64(1));
    gotoScene(SceneInfo::home());
    guide.wait(7000);
    const Census census(run);
    run.random = chance;
    EXPECT_TRUE(run.files->write("saved.data", list.value_or("[]")));
    gotoScene(SceneInfo::home());
    guide.wait(200);
    return census;
  }

  /// One outing: there, play, and home again.
  void visit(const Place& place, int gestures) {
    place.goThere();
    require(guide.shown(place.mark), "the way leads to " + place.mark + ", and not to " + whereabouts());
    if (pick(2) == 0) spoilServer();
    Child child(run, random());
    for (; gestures > 0; gestures -= 5) {
      for (const Place& here : places) gesturesAt[here.mark] += guide.shown(here.mark) ? 5 : 0;
      child.play(5);
      tablet.checkForErrors();
      answerPicker();
    }
    mendServer();
    triedToSave = false;
    goHome();
    lib::app().config.testMode = false;
    checkWorks();
    checkHome();
  }

  const Setting camera{"PAPER_FRIENDS_CAMERA", "videotestsrc is-live=true"};
  Tablet tablet{seeded(GetParam())};
  engine::Run& run = tablet.run();
  Guide& guide = tablet.guide();
  Decorator artist{guide};
  std::mt19937 random{run.options.seed};
  const std::vector<Place> places = allPlaces();

  bool triedToSave = false;
  std::map<std::string, std::string> works;  // by name, as they were at the last check
  std::set<std::string> offeredForDeletion, edited;
  std::map<std::string, int> gesturesAt;
};

TEST_P(WholeAppTest, ASmallChildBreaksNothingAndLosesNothing) {
  const int minutes = numberFromEnvironment("CHILD_MINUTES", 0);
  engine::ScopedSubscription watching = run.events.listen<engine::FrameEvent>([this](auto&) { watchWorks(); });
  const Census before = censusAtHome();
  buildAWork();
  if (minutes == 0) {
    for (size_t i = lib::app().config.needToAdapt ? 1 : 0; i < places.size(); i += 2)
      ASSERT_NO_THROW(visit(places[i], 15)) << places[i].mark;
  }
  for (size_t i = pick(places.size()); run.now < minutes * 60'000.0; i = (i + 1) % places.size()) {
    std::cout << "Minute " << static_cast<int>(run.now / 60'000) << ": " << places[i].mark << std::endl;
    ASSERT_NO_THROW(visit(places[i], 20 + pick(500)));
    if (i % 8 == 0) {
      ASSERT_EQ(censusAtHome(), before);
    }
  }
  EXPECT_EQ(censusAtHome(), before);
  for (const auto& [mark, count] : gesturesAt) std::cout << count << " gestures at " << mark << "\n";

  watching.cancel();
  tablet.restart();
  for (const Work& work : Works::list()) EXPECT_EQ(contentOf(work), works[work.name]);
  EXPECT_EQ(Works::list().size(), works.size());
}

INSTANTIATE_TEST_SUITE_P(Devices, WholeAppTest,
                         testing::Values(engine::RunOptions{.windowless = true, .width = 96, .height = 128, .seed = 1},
                                         engine::RunOptions{
                                             .windowless = true, .width = 72, .height = 156, .topInset = 6, .seed = 2}),
                         [](auto& test) { return test.index == 0 ? "tablet" : "phone"; });

}  // namespace
}  // namespace app
