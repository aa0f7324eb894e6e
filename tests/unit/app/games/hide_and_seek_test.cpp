#include <map>
#include <set>

#include "game_fixture.hpp"
#include "lib/system/random.hpp"
#include "odd_works.hpp"

namespace app {
namespace {

/// Knows only what the screen shows, and uses only a finger.
struct HideAndSeekTest : GameFixture {
  struct Place {
    std::string group, frame, cover;
  };
  const std::vector<Place> places{{"window1/1", "frame1", "shelter1"}, {"window2/1", "frame2", "shelter2"},
                                  {"window3/1", "frame3", "shelter3"}, {"window4/1", "frame4", "shelter4"},
                                  {"window5/1", "frame5", "shelter5"}, {"door", "doorback", "door/shelter"}};

  bool isOpen(const Place& place) { return shown(place.frame)->x() - shown(place.cover)->x() > 200; }
  /// Who can be seen now, and where.
  std::map<std::string, const Place*> inSight() {
    std::map<std::string, const Place*> found;
    for (const Place& place : places)
      if (isOpen(place))
        for (const SpineMonster* character : characters(place.group)) found[character->name] = &place;
    return found;
  }
  /// The name on the poster; empty without a poster.
  std::string wanted() {
    const auto* picture = static_cast<engine::Group*>(shown("wanted/role"));
    return picture ? picture->child(0).name : "";
  }

  /// Watches the characters show themselves and returns where they were, as the first poster comes.
  std::map<std::string, const Place*> watchRound() {
    while (!inSight().empty()) pass(100);
    while (inSight().empty()) pass(100);
    pass(300);
    const auto seen = inSight();
    while (!inSight().empty()) pass(100);
    EXPECT_TRUE(waitUntil([this] { return !wanted().empty(); }, 1000));
    return seen;
  }
  /// Finds everybody, each after so many ms of thought, or as many as the time allows.
  void search(std::map<std::string, const Place*> hidden, double thought) {
    while (!hidden.empty()) {
      ASSERT_TRUE(waitUntil([&] { return hidden.contains(wanted()) || shown("gameEnd"); }, 3000));
      const auto found = hidden.extract(wanted());
      wait(thought);
      if (shown("gameEnd")) return;
      // Taps count only from the first poster's arrival on.
      const double closed = shown(found.mapped()->cover)->x();
      while (shown(found.mapped()->cover)->x() == closed && !shown("gameEnd")) tapOn(found.mapped()->frame);
    }
    wait(400);
  }
  /// Plays a whole game and returns how many characters each round had.
  std::vector<size_t> playWell(double thought) {
    std::vector<size_t> rounds;
    std::set<std::string> everybody;
    while (!shown("gameEnd") && !HasFailure()) {
      const auto hidden = watchRound();
      EXPECT_TRUE(hidden.contains("sample5")) << "the child's own hides in every round";
      EXPECT_FALSE(hidden.contains("5")) << "its double never does";
      for (const auto& [name, place] : hidden) everybody.insert(name);
      rounds.push_back(hidden.size());
      search(hidden, thought);
    }
    EXPECT_LE(everybody.size(), 6);
    return rounds;
  }
  bool heard(const std::string& sound) {
    const bool playing = app.sounds->isPlaying("game_hide_and_seek_" + sound);
    app.sounds->stop("game_hide_and_seek_" + sound);
    return playing;
  }
};

TEST_F(HideAndSeekTest, AQuickPlayerFindsThirtyThreeOrSo) {
  open("game3");
  EXPECT_THAT(playWell(0), testing::ElementsAre(1, 2, 2, 3, 3, 3, 4, 4, 4, 4, 5));
  EXPECT_THAT(score(), testing::AllOf(testing::Ge(330), testing::Le(340)));
}

TEST_F(HideAndSeekTest, APlayerWhoWaitsForEachPosterFindsTwentySeven) {
  open("game3");
  playWell(600);
  EXPECT_EQ(score(), 270);
}

TEST_F(HideAndSeekTest, RandomTapsFindFewer) {
  open("game3");
  while (!shown("gameEnd")) {
    tapOn(places[lib::randomInt(0, 5)].frame);
    pass(450);
  }
  EXPECT_THAT(score(), testing::AllOf(testing::Ge(70), testing::Le(170)));
}

TEST_F(HideAndSeekTest, OnlyTheWantedOneCountsAndOnlyOnceAndTimeRunsOnlyInTheSearch) {
  open("game3");
  const double fullTime = shown("clock")->x();
  while (inSight().empty()) pass(100);
  const Place& right = *inSight().begin()->second;
  const Place& wrong = &right == &places[0] ? places[1] : places[0];
  tapOn(right.frame);
  EXPECT_TRUE(heard("no")) << "the search has not begun";
  ASSERT_TRUE(waitUntil([this] { return !wanted().empty(); }, 5000));
  EXPECT_NEAR(shown("clock")->x(), fullTime, 1);

  pass(700);
  tapOn(wrong.frame);
  EXPECT_TRUE(heard("no"));
  pass(500);
  EXPECT_EQ(shown(wrong.cover)->x(), shown(wrong.frame)->x());
  tapOn(right.frame);
  EXPECT_TRUE(heard("yes"));
  tapOn(right.frame);
  EXPECT_TRUE(heard("no"));
  pass(400);
  EXPECT_EQ(score(), 10);
  const double timeLeft = shown("clock")->x();
  EXPECT_GT(timeLeft, fullTime + 10);
  watchRound();
  EXPECT_NEAR(shown("clock")->x(), timeLeft, 1);
}

TEST_F(HideAndSeekTest, APauseFreezesARoundInEveryPhaseAndPostersDoNotPileUp) {
  open("game3");
  const auto state = [&] {
    std::vector<double> values{shown("clock")->x()};
    for (const Place& place : places) values.push_back(shown(place.cover)->x());
    for (const SpineMonster* character : characters()) values.push_back(character->spine().playedTime(0));
    return values;
  };
  for (int i = 0; i < 24; ++i) {
    if (!wanted().empty())
      for (const Place& place : places) tapOn(place.frame);
    pass(300);
    pause();
    const auto before = state();
    pass(1000);
    EXPECT_EQ(state(), before);
    goOn();
  }
  ASSERT_EQ(score(), 10);
  watchRound();
  EXPECT_EQ(std::ranges::count(shown("wanted")->parent()->children(), "wanted", &engine::DisplayObject::name), 1);
}

TEST_F(HideAndSeekTest, EveryKindOfWorkFitsItsWindowAndCanBeFound) {
  for (const std::string& kind : {work, bareHeadWork(), wideWork(), std::string("data/missing/")}) {
    SCOPED_TRACE(work = kind);
    open("game3");
    const auto hidden = watchRound();
    ASSERT_EQ(hidden.size(), 1);
    const Place& place = *hidden.begin()->second;
    const engine::Bounds box = characters(place.group)[0]->contentBounds(),
                         opening = shown(place.frame)->contentBounds();
    EXPECT_TRUE(opening.contains({box.xMin, box.yMin}) && opening.contains({box.xMax, box.yMax}));
    search(hidden, 0);
    EXPECT_EQ(score(), 10);
  }
}

}  // namespace
}  // namespace app
