#include "app/screens/editor/decorator.hpp"
#include "app/screens/editor/editor_fixture.hpp"
#include "engine/graphics/renderer.hpp"
#include "online_fixture.hpp"

namespace app {
namespace two_devices_test {

/// An app with a documents directory of its own. Only one can exist at a time.
struct Tablet : EditorFixture {
  explicit Tablet(const StandInServer& server) {
    app.config.network.baseURL = server.url();
    child.waitingFrame = 100;
  }
  void TestBody() override {}

  void buildPaintedWork() {
    Decorator artist(child);
    open();
    artist.cut(PartType::face, "paper3001", arc({768, 1000}, 640));
    child.nextStep();
    child.place({PartType::mouth, "mouth/1"}, child.onFace({0, 150}));
    child.goToBody();
    artist.cut(PartType::body, "paper100", boxLoop({768, 700}, {300, 420}));
    artist.press("color");
    artist.press("draw");
    for (const CharacterPart* part : child.parts()) artist.trace(arc(part->toContent({}), 40));
    artist.press("closeButton");
    finish();
  }
  /// Uploads or downloads the first work of a tab.
  void transferFirstOf(const char* tab) {
    gotoScene(SceneInfo::webview());
    for (const char* button : {tab, "card1", "preview/action"}) {
      settleOnline(run);
      tapOn(button);
    }
    settleOnline(run);
    solveGate(run);
    settleOnline(run);
    EXPECT_TRUE(shown("card1/dot")) << tab;
  }
  std::map<std::string, std::string> filesOf(const Work& work) {
    std::map<std::string, std::string> files;
    for (const std::string& name : run.files->list(work.source().folder))
      files[name] = run.files->read(work.source().folder + name).value();
    return files;
  }
  std::vector<unsigned char> pictureOf(const Work& work) {
    CombinationObject character(work.document(), {});
    return run.renderer->picture(character, character.contentBounds(), 0.25).pixels;
  }
};

TEST(TwoDevicesTest, OneUploadsAPaintedWorkAndTheOtherGetsTheSamePicture) {
  StandInServer server;
  GalleryServer gallery(server);

  auto tablet = std::make_unique<Tablet>(server);
  tablet->buildPaintedWork();
  tablet->transferFirstOf("upload");
  const Work sent = Works::list().at(0);
  const auto files = tablet->filesOf(sent);
  const auto picture = tablet->pictureOf(sent);
  EXPECT_EQ(sent.paintFiles().size(), 4);
  EXPECT_EQ(GalleryServer::unzip(gallery.works().at(0).paintings).size(), 4);
  EXPECT_GT(std::ranges::count(picture, 255), 1000);

  tablet.reset();
  tablet = std::make_unique<Tablet>(server);
  ASSERT_TRUE(Works::list().empty());
  tablet->transferFirstOf("best");
  const Work received = Works::list().at(0);
  EXPECT_TRUE(tablet->filesOf(received) == files);
  EXPECT_TRUE(tablet->pictureOf(received) == picture);
}

}  // namespace two_devices_test
}  // namespace app
