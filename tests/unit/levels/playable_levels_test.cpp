#include "app_fixture.hpp"
#include "child.hpp"
#include "engine/scene/scenes.hpp"
#include "player/scenes/scenes.hpp"

namespace {

/// The levels that `./run --scene levels:NAME` opens.
class PlayableLevels : public AppFixture, public testing::WithParamInterface<const char*> {
 protected:
  PlayableLevels() { scenes::add(*run.scenes); }
  void enter() {
    run.scenes->go("levels", std::string(GetParam()));
    wait(1000);
  }
};

TEST_P(PlayableLevels, NeverGetStuckWithASmallChildAndLeaveNothingBehind) {
  enter();
  enter();
  const Census before(run);
  for (unsigned seed = 1; seed <= 3; ++seed) {
    Child(run, seed).play(100);
    enter();
    EXPECT_EQ(whatIsStuck(run), "") << seed;
    EXPECT_EQ(Census(run), before) << seed;
  }
}

INSTANTIATE_TEST_SUITE_P(All, PlayableLevels, testing::Values("playground", "garden", "workshop", "quarry", "puzzles"),
                         [](auto& test) { return std::string(test.param); });

TEST_F(AppFixture, StagesRoadsAndTheirPiecesOpenAsLevelsToo) {
  scenes::add(*run.scenes);
  for (const char* name : {"level_shoot03", "level7", "train", "joystick"}) {
    SCOPED_TRACE(name);
    run.scenes->go("levels", std::string(name));
    wait(100);
  }
}

}  // namespace
