#include "player/find.hpp"

#include "app_fixture.hpp"
#include "engine/display/shapes.hpp"

namespace find_test {

using FindTest = AppFixture;

TEST_F(FindTest, CountsOnlyWhatLiesOnTheScreenAndInsideItsContainers) {
  const auto list = run.stage->add<engine::Container>(400, 400);
  list->setPosition(100, 1000);  // from -100 to 300 across
  const auto card = list->add<engine::Group>()->add<engine::Rectangle>(0, 0, 100, 100);
  card->name = "card";
  const struct {
    engine::Point place;
    engine::Bounds seen;
  } cases[] = {
      {{0, 0}, {50, 950, 150, 1050}},
      {{220, 0}, {270, 950, 300, 1050}},
      {{-120, 0}, {0, 950, 30, 1050}},
      {{250, 0}, {}},   // touches the list's edge from outside
      {{0, -300}, {}},  // above the list
      {{-160, 0}, {}},  // in the list, but off the screen
  };
  for (const auto& [place, seen] : cases) {
    card->setPosition(place);
    EXPECT_EQ(player::boxOnScreen(*card), seen) << place.x;
    EXPECT_EQ(shown("card") != nullptr, !seen.empty()) << place.x;
  }
}

}  // namespace find_test
