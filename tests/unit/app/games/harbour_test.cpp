#include "car_fixture.hpp"
#include "child.hpp"

namespace {

struct Harbour : CarFixture {};

TEST_F(Harbour, AChildOnTheFerryLeavesNothingBehind) {
  constexpr int harbour = 22;
  open(harbour);
  open(harbour);
  const Census before(run);
  for (const unsigned seed : {1, 2, 3}) {
    const engine::Point ahead{1300, 1000};
    down(ahead);
    wait(18'000);
    up(ahead);
    EXPECT_TRUE(shown("helm"));
    Child(run, seed).play(100);
    wait(1000);  // the last tap may have led to another screen
    open(harbour);
    EXPECT_EQ(whatIsStuck(run), "");
    EXPECT_EQ(Census(run), before) << "seed " << seed;
  }
}

}  // namespace
