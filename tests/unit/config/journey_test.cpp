#include "journey.hpp"

#include <gtest/gtest.h>

namespace app {
namespace {

TEST(JourneyTest, FromAnEmptyTabletToWorksThatDanceAtHome) {
  Journey({.windowless = true, .width = 96, .height = 128, .seed = 1}).travel();
}

}  // namespace
}  // namespace app
