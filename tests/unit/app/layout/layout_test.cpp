#include <nlohmann/json.hpp>

#include "app/layout/psd_ui_manager.hpp"
#include "app_fixture.hpp"
#include "lib/sound/sound_list.hpp"

namespace app {
namespace {

using engine::Point;

/// On a tall screen with a notch: 1536 by 3072 units are visible, of which 160 at each end are bands.
struct LayoutTest : AppFixture {
  LayoutTest() : AppFixture({.windowless = true, .width = 96, .height = 192, .topInset = 10, .seed = 1}) {}

  std::shared_ptr<LayoutNode> build(const char* elements) {
    const engine::Json json{{"contentWidth", 1536}, {"contentHeight", 2048}, {"layout", engine::Json::parse(elements)}};
    const auto node = LayoutLoader::createLayoutNode("home", std::make_shared<LayoutDocument>(decodeLayout(json)));
    run.stage->insert(node);
    return node;
  }
};

TEST(LayoutSettingsTest, ReadsPairsAndPassesOverTheRest) {
  const std::string text = "note;a=1;;a=2;b=x=y;=c==d;e=;prop=.58";
  const lib::Settings settings(text);
  EXPECT_EQ(settings.value("a"), "2");
  EXPECT_EQ(settings.value("b"), "x");
  EXPECT_FALSE(settings.value("note") || settings.value("e"));
  EXPECT_EQ(settings.number("prop"), 0.58);
  EXPECT_EQ(settings.name(), "note");
}

TEST_F(LayoutTest, PlacesStacksAndNamesElements) {
  const auto node = build(R"([
    {"key": "corner", "name": "anchor=r,B;placeholder=1", "x": 1500, "y": 2000, "order": 1},
    {"key": "sky", "name": "bkg=1;ext=jpg", "type": "sky", "width": 1536, "height": 2048, "order": 9},
    {"key": "corner", "name": "placeholder=1", "x": 1, "y": 1, "order": 0},
    {"key": "lent", "name": "ref=show.psd,back;flipX=1;offsetY=5;anchor=T", "x": 9, "y": 10, "order": 2},
    {"key": "never", "name": "load=0", "isGroup": true, "children": [{"key": "x", "type": "missing"}], "order": 3}])");
  ASSERT_EQ(node->count(), 3);
  EXPECT_EQ(node->child(0).name, "sky");
  EXPECT_NEAR(node->child(0).contentHeight(), 3072 - 320, 1e-6);
  EXPECT_EQ(node->getChild("corner")->position(), (Point{1500, 2000 + 352}));
  const auto lent = node->getChild("lent");
  EXPECT_EQ(lent->position(), (Point{9, 15 - 352}));
  EXPECT_EQ(lent->xScale(), -1);
  EXPECT_GT(lent->width(), 100);
  EXPECT_THROW(node->getChild("never"), engine::Error);
  const auto other = std::make_shared<engine::Group>();
  node->repalceChild("corner", other);
  EXPECT_EQ(node->getChild("corner"), other);
  EXPECT_EQ(node->count(), 3);
  EXPECT_THROW(LayoutLoader::createLayoutNode("no_such_layout"), engine::Error);
}

TEST_F(LayoutTest, AGroupButtonShrinksAboutItsMiddleAndHiddenBoxesTakeTouchesWhenAsked) {
  const auto node = build(R"([{"key": "door", "name": "button=1", "isGroup": true, "children": [
    {"key": "knob", "name": "rect=ff0000;hide=1;hit=1", "x": 300, "y": 400, "width": 100, "height": 100},
    {"key": "wall", "name": "rect=ff0000;hide=1", "x": 500, "y": 400, "width": 100, "height": 100},
    {"key": "sign", "name": "placeholder=1", "x": 420, "y": 380}]}])");
  const auto door = node->getChild("door");
  EXPECT_EQ(door->position(), (Point{400, 400}));
  EXPECT_EQ(node->getChild("door/knob")->toContent({}), (Point{300, 400}));
  EXPECT_EQ(node->getChild("door/sign")->toContent({}), (Point{420, 380}));
  down({500, 400}, 1);
  EXPECT_EQ(door->xScale(), 1);
  down({300, 400}, 2);
  EXPECT_LT(door->xScale(), 1);
  EXPECT_EQ(LayoutLoader::clone("home", *door)->xScale(), 1);
}

TEST_F(LayoutTest, ADocumentIsSharedWhileItIsHeld) {
  const auto held = LayoutLoader::createLayoutJson("gallery");
  EXPECT_EQ(LayoutLoader::createLayoutJson("gallery"), held);
  app.config.testMode = true;
  EXPECT_NE(LayoutLoader::createLayoutJson("gallery"), held);
}

TEST_F(LayoutTest, WiresButtonsByName) {
  lib::Context owner;
  const PsdUiManager ui(owner, *run.stage, "game_buttons", true);
  int paused = 0;
  ui.registerButtonAction("pause", [&] { ++paused; });
  tapOn("pause");
  EXPECT_EQ(paused, 1);
  EXPECT_TRUE(app.sounds->isPlaying("touch"));
}

}  // namespace
}  // namespace app
