#include "app/controls/base_grid.hpp"

#include <gmock/gmock.h>

#include "app_fixture.hpp"

namespace base_grid_test {

using Cell = app::BaseGrid::Cell;
using engine::Point;
using BaseGridTest = AppFixture;

TEST_F(BaseGridTest, CellsCountOutwardsFromTheCentreLines) {
  const Point centre{100, 200};
  const app::BaseGrid grid(centre, {8, 4});
  const struct {
    Point point;
    Cell cell;
    Point middle;
  } cases[] = {{{0.5, -4}, {-1, 1}, {4, -2}}, {{8.01, 0}, {0, 2}, {12, 0}}, {{-16, 8}, {2, -2}, {-12, 6}}};
  for (const auto& [point, cell, middle] : cases) {
    EXPECT_EQ(grid.gridInPosition(centre + point), cell);
    EXPECT_EQ(grid.getGridPosition(cell), centre + middle);
  }

  const auto region = app::BaseGrid::getRegion({1, 1}, 1);
  ASSERT_EQ(region.size(), 9);
  EXPECT_EQ(region[1], (Cell{0, 1}));
  EXPECT_EQ(region.back(), (Cell{2, 2}));

  engine::Group& lines = *run.stage->add<engine::Group>();
  grid.debugDraw(lines, {20, 20});
  EXPECT_EQ(lines.count(), 5 + 3);
  EXPECT_EQ(lines.contentBounds(), engine::Bounds::around(centre, {20, 20}));
}

}  // namespace base_grid_test
