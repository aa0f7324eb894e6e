// What holds for every game of the table.

#include "app/character/member_container.hpp"
#include "config/games.hpp"
#include "game_fixture.hpp"

namespace app {
namespace {

struct EveryGameTest : GameFixture, testing::WithParamInterface<std::string> {};

std::vector<std::string> gameNames() {
  std::vector<std::string> names;
  for (const GameInfo& game : config::gameTable()) names.push_back(game.name);
  return names;
}

TEST_P(EveryGameTest, ASmallChildLeavesNothingStuck) {
  for (unsigned seed = 1; seed <= 4; ++seed) {
    SCOPED_TRACE(seed);
    open(GetParam());
    Child child(run, seed);
    for (int i = 0; i < 60 && isAt(SceneInfo::game()); ++i) child.play(3);
    pass(2500);
    EXPECT_EQ(whatIsStuck(run), "");
  }
}

TEST_P(EveryGameTest, ItEndsByItselfAndASmallChildFindsAWayOn) {
  open(GetParam());
  for (int seconds = 0; seconds < 240 && !shown("gameEnd"); ++seconds) pass(1000);
  ASSERT_TRUE(shown("gameEnd"));
  Child child(run, 1);
  for (int i = 0; i < 200 && shown("gameEnd"); ++i) child.play(1);
  pass(2500);
  EXPECT_FALSE(shown("gameEnd"));
  EXPECT_EQ(whatIsStuck(run), "");
}

TEST_P(EveryGameTest, NoFaceMovesDuringAPause) {
  open(GetParam());
  ASSERT_TRUE(waitUntil([this] { return !characters().empty(); }, 4000));
  pause();
  const auto eyeTime = [face = characters().at(0)->face()] {
    return face->members()->getMembersByKey(PartType::eye).at(0)->spine()->playedTime(0);
  };
  const double before = eyeTime();
  EXPECT_FALSE(waitUntil([&] { return eyeTime() != before; }, 5500));
  goOn();
  EXPECT_TRUE(waitUntil([&] { return eyeTime() != before; }, 5500));
}

TEST_P(EveryGameTest, OneThatIsLeftDuringAPauseRunsInTheNextVisit) {
  const auto begin = [this] {
    open(GetParam());
    ASSERT_TRUE(waitUntil([this] { return !characters().empty(); }, 4000));
  };
  begin();
  pause();
  leave();
  begin();
  const double before = characters().at(0)->spine().playedTime(0);
  EXPECT_TRUE(waitUntil([&] { return characters().at(0)->spine().playedTime(0) != before; }, 1000));
}

INSTANTIATE_TEST_SUITE_P(Games, EveryGameTest, testing::ValuesIn(gameNames()), [](auto& test) { return test.param; });

struct AllGamesTest : GameFixture {
  /// Returns the census of a fresh visit of the home screen, which always has the same dancers.
  Census censusAtHome() {
    run.random.seed(1);
    gotoScene(SceneInfo::home());
    pass(7000);
    return Census(run);
  }
};

TEST_F(AllGamesTest, ABusyRoundDoesNotOverloadTheSoundCard) {
  for (const char* game : {"game1", "game2", "game3"}) {
    open(game);
    float loudest = 0;
    for (int i = 0; i < 900; ++i) {
      const engine::Point anywhere{lib::randomReal() * 1536, 300 + lib::randomReal() * 1700};
      touch(i % 2 ? engine::TouchPhase::ended : engine::TouchPhase::began, anywhere);
      for (const float sample : run.audio->mix()) loudest = std::max(loudest, std::fabs(sample));
    }
    EXPECT_GT(loudest, 0.1) << game;
    EXPECT_LT(loudest, 1) << game;
    leave();
  }
}

TEST_F(AllGamesTest, TwentyGamesLeaveNothingBehindAndNoSoundPlaying) {
  const Census before = censusAtHome();
  const auto names = gameNames();
  for (size_t round = 0; round < 20; ++round) {
    open(names[round % names.size()]);
    pass(round * 300);
    tap({768, 700});
    leave();
    EXPECT_EQ(soundsPlaying(), 0);
  }
  EXPECT_EQ(censusAtHome(), before);
}

}  // namespace
}  // namespace app
