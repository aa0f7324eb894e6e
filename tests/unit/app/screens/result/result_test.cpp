#include "app/screens/menu_fixture.hpp"
#include "app/screens/result/game_entry_card.hpp"

namespace app {
namespace {

TEST(Stars, FollowTheScore) {
  EXPECT_EQ(starsForScore({}), 0);
  for (const auto& [score, stars] : std::initializer_list<std::pair<double, int>>{
           {0, 1}, {29.9, 1}, {30, 2}, {49.9, 2}, {50, 3}, {69.9, 3}, {70, 4}, {90, 4}, {97.9, 4}, {98, 5}, {100, 5}})
    EXPECT_EQ(starsForScore(score), stars) << score;
}

struct ResultTest : MenuFixture {
  SceneInfo result(std::optional<double> score = {}) { return SceneInfo::draw_complete(3, work, score); }
  /// Returns one sign for each star: "*" for a full one, "-" for an empty one, "+" for one that is landing.
  std::string stars() {
    std::string row;
    for (const std::string star : {"stars1", "stars2", "stars3", "stars4", "stars5"})
      if (shown(star)) row += !shown(star + "/full") ? '-' : shown(star + "/empty") ? '+' : '*';
    return row;
  }
  bool greets() {
    const auto* playing = static_cast<SpineMonster*>(shown("role/new"))->spine().state.current(0);
    return playing && playing->animation && playing->animation->name == "greeting1";
  }

  const CharacterSource work = addWork("new").source();
};

TEST_F(ResultTest, TheStarsLandOneByOneBeforeGreetingAndButtons) {
  gotoScene(result(60));
  pass(500);
  EXPECT_EQ(stars(), "-----");
  pass(550);
  EXPECT_EQ(stars(), "*+---");
  EXPECT_FALSE(shown("back") || shown("edit") || shown("game") || greets());
  pass(800);
  EXPECT_EQ(stars(), "***--");
  EXPECT_TRUE(shown("back") && shown("edit") && shown("game") && greets());
}

TEST_F(ResultTest, AFreeBuildHasNoStarsAndGreetsAtEveryTouch) {
  gotoScene(result());
  pass(500);
  EXPECT_EQ(stars(), "");
  EXPECT_TRUE(shown("back"));
  for (int i = 0; i < 2; ++i) {
    pass(200);
    EXPECT_TRUE(greets());
    pass(11'000);
    ASSERT_FALSE(greets());
    tapOn("role/new");
  }
}

TEST_F(ResultTest, TheButtonsLeadBackToTheEditorAndToAGame) {
  const auto open = [this] {
    enter(SceneInfo::select());
    gotoScene(result());
    pass(700);
  };
  open();
  choose("back");
  EXPECT_TRUE(isAt(SceneInfo::select()));
  open();
  choose("edit");
  EXPECT_EQ(sceneParams<DrawParams>().sceneData.mode, SceneData::Mode::reedit);
  EXPECT_EQ(sceneParams<DrawParams>().sceneData.source, work);

  open();
  choose("game");
  EXPECT_FALSE(shown("entry/edit"));
  EXPECT_EQ(find("entry/game1").x(), built("entry/1")->x());
  choose("entry/close");
  ASSERT_FALSE(shown("entry"));
  choose("game");
  choose("entry/game2");
  EXPECT_EQ(sceneParams<GameParams>().gameName, "game2");
  EXPECT_EQ(sceneParams<GameParams>().character, work);
  EXPECT_EQ(sceneParams<GameParams>().pageNo, 3);
}

TEST_F(ResultTest, AWorkWithoutADocumentLeavesAnEmptyStageAndAWayOut) {
  gotoScene(SceneInfo::draw_complete({}, {"data/lost/"}, 100));
  pass(2600);
  EXPECT_EQ(stars(), "*****");
  choose("back");
  EXPECT_TRUE(isAt(SceneInfo::home()));
}

TEST_F(ResultTest, ASmallChildNeverGetsItStuck) { letChildLoose(result(40)); }

}  // namespace
}  // namespace app
