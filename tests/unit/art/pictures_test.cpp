// What the build makes of art/: the documents of the screens and the papers.
#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>
#include <sstream>

#include "app/character/draw_config.hpp"
#include "engine/graphics/picture.hpp"

namespace pictures_test {

using nlohmann::json;
namespace fs = std::filesystem;

json document(const fs::path& file) { return json::parse(std::ifstream(file)); }

/// Checks a group of a layout. The loader keeps only the first of two elements with one name, and stops at a picture
/// that is not registered.
void checkElements(const std::string& layout, const json& elements, const json& images) {
  std::set<std::string> names;
  for (const json& element : elements) {
    const std::string name = element["key"], settings = ";" + element["name"].get<std::string>() + ";";
    EXPECT_TRUE(names.insert(name).second) << layout << " has two elements " << name;
    if (element.value("isGroup", false)) {
      checkElements(layout, element["children"], images);
      continue;
    }
    if (settings.find(";placeholder=") != std::string::npos || settings.find(";rect=") != std::string::npos) continue;
    std::string folder = layout;
    if (const size_t ref = settings.find(";ref="); ref != std::string::npos)
      folder = settings.substr(ref + 5, settings.find(".psd", ref) - ref - 5);
    const std::string ending = settings.find(";ext=jpg;") != std::string::npos ? ".jpg" : ".png";
    const std::string picture = "assets/psd/" + folder + "/images/" + element["type"].get<std::string>() + ending;
    EXPECT_TRUE(images.contains(picture)) << layout << " shows " << picture;
  }
}

TEST(Pictures, EveryLayoutFindsItsPicturesAndNamesItsElementsOnce) {
  const json images = document("assets/image_info.json");
  int layouts = 0;
  for (const auto& folder : fs::directory_iterator("assets/psd"))
    if (const fs::path file = folder.path() / "layout.json"; fs::exists(file)) {
      checkElements(folder.path().filename(), document(file)["layout"], images);
      layouts++;
    }
  EXPECT_GT(layouts, 0);
}

TEST(Pictures, AreNamedAsTheyAreInTheExamplesOfTheHeaders) {
  const std::regex name("//.*\"(assets/[^\"<]*\\.(png|mp3))\"");
  int examples = 0;
  for (const auto& entry : fs::recursive_directory_iterator("src")) {
    std::ifstream source(entry.path().extension() == ".hpp" ? entry.path() : fs::path());
    for (std::string line; std::getline(source, line);)
      if (std::smatch found; std::regex_search(line, found, name)) {
        EXPECT_TRUE(fs::exists(found[1].str())) << entry.path() << " names " << found[1];
        ++examples;
      }
  }
  EXPECT_GT(examples, 0);
}

/// Collects all elements as "group/name", with their settings.
void collect(const json& elements, const std::string& path, std::map<std::string, std::string>& all) {
  for (const json& element : elements) {
    const std::string name = path + element["key"].get<std::string>();
    all[name] = element["name"];
    if (element.contains("children")) collect(element["children"], name + "/", all);
  }
}

TEST(Pictures, LayoutsHaveWhatTheirScreensAskFor) {
  // A setting holds for the names after it.
  const std::pair<std::string, std::string> layouts[] = {
      {"loading", "bkg=1 bg"},
      {"home",
       "anchor=B grass prop= thumb1 thumb2 thumb3 thumb4 thumb5 button=1 moon btns1/btns/btn-website "
       "btns1/btns/btn-music-on btns1/btns/btn-music-off btns2/btn-gallery btns2/btn-share btns2/btn-play"},
      {"gallery", "prop= num"},
      {"gallery_entry_select", "button=1 close edit game1 game2 game3 placeholder=1 1 2 3"},
      {"frame", "placeholder=1 container"},
      {"show", "stars1 stars2 stars3 stars4 stars5 button=1 back edit game placeholder=1 role"},
      {"game_complete", "stars1 stars2 stars3 stars4 stars5 button=1 back edit game placeholder=1 role"},
      {"game_buttons", "button=1 pause add"},
      {"play_pause", "base close home back edit replay"},
      {"game_hide_and_seek",
       "window1/1/frame1 window5/1/shelter5 door/doorback door/shelter hide=1 wanted "
       "placeholder=1 window3/1/role door/role wanted/role"},
      {"game_monster_position", "prop= 1 2 3 4 5 placeholder=1 1/1/monster 2/2/monster 5/5/monster"},
      {"fixed_buttons", "button=1 cut color camera"},
      {"scene_draw2", "anchor=L,T bgToolbar bgColorBar placeholder=1 brush slider brush-size/size"},
      {"help", "base button=1 close placeholder=1 spine"},
      {"camera_or_select_photo", "button=1 board/close take_photo select_photo"}};
  for (const auto& [layout, wanted] : layouts) {
    std::map<std::string, std::string> elements;
    collect(document("assets/psd/" + layout + "/layout.json")["layout"], "", elements);
    std::istringstream words(wanted);
    for (std::string word, setting; words >> word;) {
      if (word.find('=') != std::string::npos)
        setting = word;
      else
        EXPECT_TRUE(elements.contains(word) && elements[word].find(setting) != std::string::npos)
            << layout << " needs " << word << " " << setting;
    }
  }
}

TEST(Pictures, TheRegistryTellsEveryPictureAndItsSize) {
  const json images = document("assets/image_info.json");
  size_t found = 0;
  for (const auto& file : fs::recursive_directory_iterator("assets")) {
    const std::string path = file.path();
    if (!path.ends_with(".png") && !path.ends_with(".jpg")) continue;
    ASSERT_TRUE(images.contains(path)) << path;
    if (found++ % 40) continue;  // reading all takes too long
    const engine::Picture picture = engine::readPicture(path).value();
    EXPECT_EQ(images[path], json({picture.width, picture.height})) << path;
  }
  EXPECT_EQ(found, images.size());
}

TEST(Pictures, ThePageForParentsFindsAllThatItShows) {
  std::ostringstream page;
  page << std::ifstream("assets/parents.html").rdbuf();
  const std::string text = page.str();
  const std::regex link(R"(<[^>]*(?:src|href)="([^"]*)|url\(([^)]*))");
  int links = 0;
  for (std::sregex_iterator found(text.begin(), text.end(), link), end; found != end; ++found, ++links) {
    const std::string file = (*found)[1].str() + (*found)[2].str();
    EXPECT_TRUE(fs::exists("assets/" + file)) << file;
  }
  EXPECT_GT(links, 5);
}

TEST(Pictures, KeepTheSizesThatTheCodeCountsOn) {
  const json images = document("assets/image_info.json");
  for (const auto& [path, width, height] :
       std::initializer_list<std::tuple<std::string, int, int>>{{"images/logo/logo.png", 290, 126},
                                                                {"images/scene/game/snowflake.png", 56, 56},
                                                                {"images/scene/game/tomato.png", 165, 147},
                                                                {"images/scene/webview/loading-sprite.png", 768, 64},
                                                                {"images/scene/draw/bg.jpg", 512, 512},
                                                                {"images/sprite/smile.png", 1138, 326},
                                                                {"images/textures/thumbnail/10011.jpg", 180, 120}})
    EXPECT_EQ(images.at("assets/" + path), json({width, height})) << path;
  for (const std::string frame : {"frame1", "frame2", "frame3", "frame4", "frame5", "doorback"}) {
    const std::string path = "assets/psd/game_hide_and_seek/images/" + frame;
    EXPECT_EQ(images.at(path + "_mask.png"), images.at(path + ".png")) << frame;
  }
}

/// Returns how much a column (or row) differs from the next one. The last one is compared with the first.
double step(const engine::Picture& paper, int line, bool columns) {
  const int length = columns ? paper.height : paper.width, next = (line + 1) % (columns ? paper.width : paper.height);
  const auto grey = [&](int x, int y) {
    const unsigned char* pixel = &paper.pixels[(size_t(y) * paper.width + x) * 4];
    return .299 * pixel[0] + .587 * pixel[1] + .114 * pixel[2];
  };
  double sum = 0;
  for (int i = 0; i < length; i++)
    sum += std::abs(columns ? grey(line, i) - grey(next, i) : grey(i, line) - grey(i, next));
  return sum / length;
}

TEST(Pictures, EveryPaperIsOfferedAndGoesOnWithoutASeam) {
  std::vector<std::string> papers;
  for (const auto& file : fs::directory_iterator("assets/images/textures/large")) {
    const engine::Picture paper = engine::readPicture(file.path()).value();
    for (const bool columns : {false, true}) {
      const int lines = columns ? paper.width : paper.height;
      double largest = 0;
      for (int i = 0; i + 1 < lines; i++) largest = std::max(largest, step(paper, i, columns));
      EXPECT_LE(step(paper, lines - 1, columns), 1.05 * largest + .2) << file.path();
    }
    papers.push_back(file.path().stem());
  }
  EXPECT_THAT(papers, testing::UnorderedElementsAreArray(app::DrawConfig::fillColors()));
}

}  // namespace pictures_test
