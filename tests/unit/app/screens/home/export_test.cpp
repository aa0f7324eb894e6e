#include <gmock/gmock.h>

#include <filesystem>

#include "app/character/character_fixture.hpp"
#include "app/screens/my_scene.hpp"
#include "child.hpp"
#include "config/start.hpp"
#include "full_disk.hpp"
#include "lib/core/test_base.hpp"
#include "outside.hpp"

namespace app {
namespace export_test {

using testing::HasSubstr;
using testing::UnorderedElementsAre;

struct ExportTest : CharacterFixture {
  void openWith(const Json& info) {
    const engine::Picture red{8, 8, std::vector<unsigned char>(8 * 8 * 4, 255)};
    ASSERT_TRUE(run.files->write(work.folder + "red.png", engine::encodePng(red)) &&
                run.files->write(work.folder + "thumb.png", engine::encodePng(red)) &&
                run.files->write(work.folder + "data.json", Json{{"info", info}}.dump()) &&
                run.files->write("saved.data", R"([{"name": "work"}])"));
    app.config.testMode = false;
    config::startWith(SceneInfo::home().name);
    EXPECT_FALSE(shown("export_character"));
    app.config.testMode = true;
    gotoScene(SceneInfo::home());
    tapOn("export_character");
    pass(100);
  }
  void exportWork() {
    tapOn("exportTool/work-work");
    pass(2500);
  }
  /// Returns the paths of the exported files, with "*" for each random name.
  std::vector<std::string> exported() const {
    std::vector<std::string> paths;
    const std::string folder = run.files->path(work.folder + "test");
    std::error_code missing;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, missing))
      if (entry.is_regular_file()) {
        std::filesystem::path path = entry.path().lexically_relative(folder);
        const std::string name = path.filename();
        if (testing::Value(name, testing::ContainsRegex("[a-zA-Z0-9]{12}\\.png$")))
          path.replace_filename(name.substr(0, name.size() - 16) + "*");
        paths.push_back(path);
      }
    return paths;
  }
  static Json paintedCutCharacter() {
    Json painted = piece(100, 100);
    painted["custom"]["paint"] = "red";
    return {element("customGroup", "body/custom", {}, {painted, piece(50, 50)}),
            element("headGroup", "headGroup/custom", {0, -300}, {piece(300, 300), element("eye", "eye/1_l")})};
  }
};

TEST_F(ExportTest, WritesEachCutPieceAndItsPaintingAndReplacesTheLastExport) {
  ASSERT_TRUE(run.files->write(work.folder + "test", "a plain file"));
  openWith(paintedCutCharacter());
  for (int round = 0; round < 2; ++round) {
    exportWork();
    EXPECT_THAT(exported(),
                UnorderedElementsAre("body1/*", "body1/paint_*", "body1/*", "headGroup2/nil2/*", "headGroup2/eye3/*"));
    EXPECT_FALSE(shown("incomplete"));
  }
  const std::string folder = work.folder + "test/body1/";
  for (const std::string& file : run.files->list(folder)) {
    EXPECT_GT(std::ranges::count(engine::readPicture(run.files->path(folder + file)).value().pixels, 255), 0) << file;
    EXPECT_TRUE(!file.starts_with("paint_") || run.files->exists(folder + file.substr(6))) << file;
  }
}

TEST_F(ExportTest, NumbersTheFoldersOfDrawnParts) {
  Json head = element("head", "face/1", {0, -300}, Json::array({element("headComponent", "mouth/1")}));
  head["custom"]["main"] = {{"paint", "red"}};
  openWith({limb("body"), head, limb("handL")});
  exportWork();
  const auto paths = exported();
  EXPECT_THAT(paths,
              testing::IsSupersetOf({"body1/*", "head2/face.png", "head2/paint_*", "head2/mouth4/*", "handL3/*"}));
  EXPECT_EQ(std::ranges::count_if(paths, [](auto& path) { return path.find("paint_") != path.npos; }), 1);
}

TEST_F(ExportTest, AnIncompleteExportSaysSo) {
  openWith(paintedCutCharacter());
  const Console console;
  {
    const FullDisk disk(10);
    exportWork();
  }
  EXPECT_THAT(console.text(), HasSubstr("Cannot export data/work/test/headGroup2/eye3/"));
  EXPECT_THAT(exported(), UnorderedElementsAre("INCOMPLETE"));
  ASSERT_TRUE(shown("incomplete"));
  EXPECT_THAT(textOf("incomplete"), HasSubstr("5 files"));
}

TEST_F(ExportTest, ClosingItBeforeItWritesLeavesNothing) {
  openWith(paintedCutCharacter());
  tapOn("exportTool/back");
  pass(7000);
  const int objects = run.living.objects;
  tapOn("export_character");
  pass(100);
  tapOn("exportTool/work-work");
  pass(500);
  EXPECT_TRUE(shown("exportTool/path"));
  tapOn("exportTool/back");
  pass(2500);
  EXPECT_FALSE(run.files->exists(work.folder + "test"));
  EXPECT_EQ(run.living.objects, objects);
}

TEST_F(ExportTest, AToolPrintsUnderItsTitle) {
  struct Tool : lib::TestBase {
    Tool() : lib::TestBase("Tool") {}
  };
  EXPECT_EQ(Tool::res("1.png"), "assets/test/1.png");
  const Console console;
  const auto tool = std::make_shared<Tool>();
  tool->log(1, true, "a", 0.00001, 123456789.125);
  tool->debugTime.printElapsed();
  EXPECT_EQ(
      console.text(),
      "------------------- Tool -------------------\n[Tool]1, true, a, 0.00001, 123456789.125\nElapsed:[0ms]\t[0s]\n");
  tool->debugTime.start();
  while (tool->debugTime.getElapsedMilliseconds() < 1) continue;
  tool->debugTime.stop();
  const double stopped = tool->debugTime.getElapsedSeconds();
  EXPECT_GE(stopped, 0.001);
  EXPECT_EQ(tool->debugTime.getElapsedSeconds(), stopped);
}

}  // namespace export_test
}  // namespace app
