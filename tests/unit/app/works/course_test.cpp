#include "app/works/course.hpp"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <string>

#include "engine/run.hpp"

namespace {

TEST(Courses, ComeInOrderAndByChanceNeverTwice) {
  engine::Run run({.windowless = true, .width = 96, .height = 128});
  const auto all = app::allCourses();
  ASSERT_GT(all.size(), 5);
  EXPECT_TRUE(all.front().isFree());
  EXPECT_TRUE(std::ranges::is_sorted(all, std::less(), &app::Course::id));
  std::set<std::string> folders;
  for (auto& source : app::randomCourses(99)) folders.insert(source.folder);
  EXPECT_EQ(folders.size(), all.size() - 1);
  EXPECT_EQ(app::randomCourses(4).size(), 4);
}

}  // namespace
