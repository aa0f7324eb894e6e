#include "lib/touch/gesture.hpp"

#include <gtest/gtest.h>

#include <vector>

namespace lib {
namespace {

TEST(GestureTest, StrokesAreToldApart) {
  const std::vector<std::pair<std::vector<engine::Point>, std::string>> cases{
      {{}, "nothing"},
      {{{5, 5}}, "nothing"},
      {{{0, 0}, {0, -50}}, "up"},
      {{{0, 0}, {-50, 0}}, "left"},
      {{{0, 0}, {100, 26}}, "right"},      // 14.6 degrees
      {{{0, 0}, {100, 27}}, "rightDown"},  // 15.1 degrees
      {{{0, 0}, {-26, 100}}, "down"},
      {{{0, 0}, {-27, -100}}, "leftUp"},
      {{{0, 0}, {50, -40}, {100, 0}}, "right"},  // an arch of 39 degrees
      {{{0, 0}, {50, -44}, {100, 0}}, "CW"},
      {{{0, 0}, {50, 44}, {100, 0}}, "CCW"},
      {{{0, 0}, {0, 4}, {50, 0}, {100, 0}}, "right"},          // a tremble at the start
      {{{0, 0}, {50, 60}, {80, -60}, {100, 0}}, "CW"},         // as many steps in each sense
      {{{0, 0}, {50, 0}, {50, 50}, {0, 50}, {0, 0}}, "stay"},  // it ends exactly where it began
  };
  for (size_t i = 0; i < cases.size(); ++i) {
    const auto gesture = checkGesture(cases[i].first);
    EXPECT_EQ(gesture ? gestureName(*gesture) : "nothing", cases[i].second) << "case " << i;
  }
}

}  // namespace
}  // namespace lib
